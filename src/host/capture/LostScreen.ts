// Android may end the capture of the screen: its user stops it from the status bar, or the phone locks.
// Whoever is in or comes then sees nothing, and both sides are told so until the user allows it again. Where
// people come in unasked, the user is told before anybody does: by then they may be far from the phone.
import { translate } from '#/i18n/i18n';
import { ScreenRecord } from '#/platform/capture/ScreenRecord';
import {
  createQuietChannel,
  onNotificationTap,
  postNotice,
  withdrawNotice,
} from '#/platform/notifications/notifications';
import { SESSION_CONNECT_CHANNEL_ID, SESSION_CONNECT_CHANNEL_NAME } from '#/push/channels';
import { extractPushData } from '#/push/notificationData';
import type { RunContext } from '../engine/RunContext';
import type { CaptureSlot } from './CaptureSlot';

const NOTICE_KIND = 'captureReauth';

export class LostScreen {
  readonly #run: RunContext;
  readonly #slot: CaptureSlot;
  /** How many of those who are in know that they see nothing. */
  #told = 0;
  #notice: Promise<string | null> | null = null;

  constructor(run: RunContext, slot: CaptureSlot) {
    this.#run = run;
    this.#slot = slot;
    const stopHearingTaps = onNotificationTap((notice) => {
      if (extractPushData(notice)?.kind === NOTICE_KIND) slot.renewIfWanted();
    });
    run.life.addEventListener('abort', () => {
      stopHearingTaps();
      this.withdrawCall();
    });
  }

  /** To be called when the capture, the viewers, the app's place in front or who may come in unasked may have
   * changed. */
  follow(): void {
    const { host, life, publish, values } = this.#run;
    if (life.aborted) return;
    const isScreenLost = this.#slot.isScreenLost && this.#slot.isWanted;
    const unseeing = isScreenLost ? host.viewerCount() : 0;
    if (unseeing !== this.#told) host.sendCaptureReauth(isScreenLost);
    this.#told = unseeing;
    if (values().isScreenLost !== isScreenLost) publish({ isScreenLost });
    const { isUserElsewhere, isBusy } = this.#slot;
    const isAsked = isBusy && !isUserElsewhere;
    if (!isScreenLost || isAsked) this.withdrawCall();
    // The app's own module has a notice for this. Ours outlasts a look at the app, and so comes once.
    else if (isUserElsewhere && !ScreenRecord.isAvailable) this.#notice ??= postCall();
  }

  /** The next one is news again. */
  withdrawCall(): void {
    void this.#notice?.then(withdraw);
    this.#notice = null;
  }
}

async function withdraw(noticeId: string | null): Promise<void> {
  if (noticeId) await withdrawNotice(noticeId).catch(() => undefined);
}

/** Calls the user back to the app, where Android can be asked for the screen again. */
async function postCall(): Promise<string | null> {
  const channel = { id: SESSION_CONNECT_CHANNEL_ID, name: SESSION_CONNECT_CHANNEL_NAME };
  try {
    await createQuietChannel({ ...channel, popsUp: true });
    return await postNotice({
      channelId: channel.id,
      title: translate('session.captureReauthTitle'),
      body: translate('host.statusSub_starting'),
      // Of this type it also shows when the app has only just left the front.
      data: { type: 'sessionEvent', kind: NOTICE_KIND },
    });
  } catch (error) {
    console.warn('[HOST] capture notice:', error);
    return null;
  }
}
