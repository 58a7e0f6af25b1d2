// Turns the viewer's microphone on and off. It is live only while the session is plainly up and the
// app is in front, and it never comes on by itself.
import { Epoch } from '#/common/Epoch';
import { Store } from '#/common/Store';
import type { TextKey } from '#/i18n/i18n';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';

type MicrophoneEnv = {
  askPermission: () => Promise<boolean>;
  /** Mutes inside the media stack; nothing else keeps sound from leaving for certain. */
  mute: (muted: boolean) => Promise<boolean>;
  isAppInFront: () => boolean;
  /** Lets the finger feel that the switch has moved. */
  vibrate: () => void;
};

type Speaker = Pick<BorrowedClient, 'setMicEnabled' | 'sendMicState'>;

export class MicrophoneSwitch {
  readonly isOn = new Store(false);
  /** It went off by itself, and whoever talks may not have noticed. */
  readonly wasCut = new Store(false);
  readonly #env: MicrophoneEnv;
  /** Ends whenever the microphone must not be live any more. */
  readonly #liveTime = new Epoch();
  #session: Speaker | null = null;
  #isBusy = false;

  constructor(env: MicrophoneEnv) {
    this.#env = env;
  }

  /** Null as soon as the session is anything but connected. */
  setSession(session: Speaker | null): void {
    this.#session = session;
    if (!session) this.silence();
  }

  silence(): void {
    this.#liveTime.end();
    void this.#env.mute(true);
    if (!this.isOn.get()) return;
    this.isOn.set(false);
    this.wasCut.set(true);
  }

  /** Gives why the microphone could not be turned on. A press during another one does nothing. */
  async toggle(): Promise<TextKey | null> {
    if (this.#isBusy) return null;
    this.#isBusy = true;
    try {
      return await (this.isOn.get() ? this.#turnOff() : this.#turnOn());
    } catch {
      await this.#env.mute(true);
      return 'session.micError';
    } finally {
      this.#isBusy = false;
    }
  }

  async #turnOn(): Promise<TextKey | null> {
    const { askPermission, mute, isAppInFront, vibrate } = this.#env;
    if (!(await askPermission())) return 'session.micDenied';
    // The system's question itself took the app from the front: what counts is the time after it.
    const isStillLive = this.#liveTime.watch();
    const session = isAppInFront() ? this.#session : null;
    const started = (await session?.setMicEnabled(true)) ?? false;
    if (!started || !isStillLive()) {
      await mute(true);
      if (started) await session?.setMicEnabled(false);
      return 'session.micError';
    }
    void mute(false);
    session?.sendMicState(true);
    this.isOn.set(true);
    this.wasCut.set(false);
    vibrate();
    return null;
  }

  async #turnOff(): Promise<null> {
    const session = this.#session;
    await this.#env.mute(true);
    this.isOn.set(false);
    await session?.setMicEnabled(false);
    session?.sendMicState(false);
    this.#env.vibrate();
    return null;
  }
}
