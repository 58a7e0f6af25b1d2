// Android may end the capture of the screen: its user stops it from the status bar, or the phone locks.
// Whoever is in or comes then sees nothing, and both sides are told so until the user allows it again.
import { translate } from '#/i18n/i18n';
import { ScreenRecord } from '#/platform/capture/ScreenRecord';
import {
  createQuietChannel,
  postNotice,
  withdrawNotice,
} from '#/platform/notifications/notifications';
import { SESSION_CONNECT_CHANNEL_ID, SESSION_CONNECT_CHANNEL_NAME } from '#/push/channels';
import type { RunContext } from '../engine/RunContext';
import type { CaptureSlot } from './CaptureSlot';

export class LostScreen {
  readonly #run: RunContext;
  readonly #slot: CaptureSlot;
  /** How many of those who are in know that they see nothing. */
  #told = 0;
  #notice: Promise<string | null> | null = null;

  constructor(run: RunContext, slot: CaptureSlot) {
    this.#run = run;
    this.#slot = slot;
    run.life.addEventListener('abort', () => this.#call(false));
  }

  /** To be called when the capture, the viewers or the app's place in front may have changed. */
  follow(): void {
    const { host, life, publish, values } = this.#run;
    if (life.aborted) return;
    const isScreenLost = this.#slot.isScreenLost && host.hasCompany();
    const unseeing = isScreenLost ? host.viewerCount() : 0;
    if (unseeing !== this.#told) host.sendCaptureReauth(isScreenLost);
    this.#told = unseeing;
    if (values().isScreenLost !== isScreenLost) publish({ isScreenLost });
    // The app's own module has a notice for this.
    this.#call(isScreenLost && this.#slot.isUserElsewhere && !ScreenRecord.isAvailable);
  }

  /** Calls the user back to the app, where Android's question comes again. */
  #call(on: boolean): void {
    if (on) {
      this.#notice ??= postCall().catch((error) => {
        console.warn('[HOST] capture notice:', error);
        return null;
      });
    } else {
      void this.#notice?.then(withdraw);
      this.#notice = null;
    }
  }
}

async function withdraw(noticeId: string | null): Promise<void> {
  if (noticeId) await withdrawNotice(noticeId).catch(() => undefined);
}

async function postCall(): Promise<string> {
  const channel = { id: SESSION_CONNECT_CHANNEL_ID, name: SESSION_CONNECT_CHANNEL_NAME };
  await createQuietChannel({ ...channel, popsUp: true });
  return postNotice({
    channelId: channel.id,
    title: translate('session.captureReauthTitle'),
    body: translate('host.statusSub_starting'),
    data: { type: 'captureReauth' },
  });
}
