// This phone as a host, across its sharing runs: the values that the screens show, and the commands
// that they give. A run's own code is loaded when somebody starts sharing.
import { Store } from '#/common/Store';
import { askCaptureHint } from '#/ui/dialogs/fullScreenCaptureHint';
import { safeErrorMessage } from '../capture/captureFailures';
import type { ShareMode } from '../ground/hostState';
import {
  AT_REST,
  CHAT_IN_SIGHT,
  DEFAULT_SHARE_MODE,
  type HostCommands,
  type HostValues,
  NO_CHAT,
} from '../ground/hostState';
import type { HostSettings } from './hostIdentity';
import type { SharingRun } from './SharingRun';

/** Too short to be noticed, and long enough for whoever was accepted to get a picture. */
const MOMENT_MS = 80;

export class HostController {
  /** What the screens show. */
  readonly values = new Store<HostValues>(AT_REST);
  /** What holds now; the screens follow in a moment at the latest. */
  #latest: HostValues = AT_REST;
  #frame: number | null = null;
  #settings: HostSettings;
  /** Ends when the start that has no run yet is overtaken. */
  #intent = new AbortController();
  #run: SharingRun | null = null;

  constructor(settings: HostSettings) {
    this.#settings = settings;
  }

  readonly commands: HostCommands = {
    start: (deviceName, mode = DEFAULT_SHARE_MODE) => this.#start(deviceName, mode),
    stop: async () => {
      this.#giveUpIntent();
      // Of a guest's session that has ended the service tells, and says whose wish it was.
      if (this.#settings.guest) this.#run?.end();
      else await this.#run?.stop();
    },
    showScreenAgain: () => this.#run?.parts?.slot.renewIfWanted(),
    switchShareMode: (mode) => this.#run?.switchShareMode(mode),
    switchCamera: () => void this.#run?.parts?.source.switchCamera(),
    toggleTorch: () => this.#run?.parts?.source.toggleTorch(),
    acceptConsent: (viewerId, seq) => this.#run?.parts?.consents.accept(viewerId, seq),
    declineConsent: (viewerId, seq) => this.#run?.parts?.consents.decline(viewerId, seq),
    sendClipboardToPc: () => void this.#run?.parts?.clipboard.send(),
    openChat: () => {
      const chat = this.#run?.parts?.chat;
      if (!chat) this.#publish(CHAT_IN_SIGHT);
      else if (this.#latest.viewerCount > 0) void chat.open();
      else chat.openInApp();
    },
    sendChat: (text) => this.#run?.parts?.chat.send(text),
    closeChat: () => this.#publish({ isChatOpen: false }),
    draftChat: (chatDraft) => this.#publish({ chatDraft }),
    dismissChatBanner: () => this.#publish({ chatBanner: null }),
    dismissSafetyCode: (viewerId) => {
      const { hostSafetyCodes } = this.#latest;
      this.#publish({
        hostSafetyCodes: hostSafetyCodes.filter((one) => one.viewerId !== viewerId),
      });
    },
  };

  readonly latest = (): HostValues => this.#latest;

  follow(settings: HostSettings): void {
    const { accessToken, stationMode } = this.#settings;
    const hasSignedOut = accessToken !== null && settings.accessToken === null;
    if (hasSignedOut || (stationMode && !settings.stationMode)) {
      // A start that still asks or loads was their wish, and what was written is theirs to read.
      this.#giveUpIntent();
      this.#publish(NO_CHAT);
    }
    this.#settings = settings;
    this.#run?.followSettings();
  }

  async #start(deviceName: string | undefined, shareMode: ShareMode): Promise<void> {
    if (this.#run?.hasHost) return;
    this.#intent.abort();
    this.#intent = new AbortController();
    const intent = this.#intent.signal;
    if (shareMode === 'screen' && !(await askCaptureHint(intent))) return;
    if (intent.aborted || this.#run?.hasHost) return;

    this.#run?.end();
    const { clientId } = this.#latest;
    this.#publish({ ...AT_REST, status: 'starting', clientId, shareMode });
    // The run belongs to whoever is signed in now, not to whoever is when its code has loaded.
    const startedWith = this.#settings;
    const code = await import('./SharingRun').catch((error: unknown) => {
      console.warn('[HOST] start failed:', error);
      if (!intent.aborted) this.#publish({ status: 'error', error: safeErrorMessage(error) });
    });
    if (!code || intent.aborted) return;

    this.#run = new code.SharingRun({
      startedWith,
      deviceName,
      shareMode,
      settings: () => this.#settings,
      values: this.latest,
      publish: (changes) => this.#publish(changes),
      publishSoon: (changes) => this.#publishSoon(changes),
      onEnded: () => {
        this.#run = null;
      },
    });
    await this.#run.start();
  }

  #giveUpIntent(): void {
    this.#intent.abort();
    if (!this.#run && this.#latest.status === 'starting') this.#publish({ status: 'idle' });
  }

  #publish(changes: Partial<HostValues>): void {
    if (this.#frame !== null) cancelAnimationFrame(this.#frame);
    this.#frame = null;
    this.#latest = { ...this.#latest, ...changes };
    this.values.set(this.#latest);
  }

  /** However much the viewers say in a moment, it is drawn once: a tap on Stop waits behind every drawing,
   * and so does a viewer's first picture. In the background no frame comes, and there is nobody to see it. */
  #publishSoon(changes: Partial<HostValues>): void {
    this.#latest = { ...this.#latest, ...changes };
    if (this.#frame !== null) return;
    const since = performance.now();
    const follow = () => {
      if (performance.now() - since >= MOMENT_MS) this.#publish({});
      else this.#frame = requestAnimationFrame(follow);
    };
    this.#frame = requestAnimationFrame(follow);
  }
}
