// The conversation between the phone's user and the viewers. A message shows over other apps where the
// phone can do that; otherwise as a banner in the app, and as a notification to answer from outside it.
import { newestTexts } from '#/common/newestTexts';
import { translate } from '#/i18n/i18n';
import { onAppActiveChange } from '#/platform/device/appState';
import { ChatNotifications } from '#/platform/notifications/ChatNotifications';
import {
  createQuietChannel,
  onNoticeReply,
  onNotificationTap,
  postNotice,
  withdrawNotice,
} from '#/platform/notifications/notifications';
import { extractPushData } from '#/push/notificationData';
import { showDialog } from '#/ui/dialogs/dialogs';
import type { CaptureSlot } from '../capture/CaptureSlot';
import type { RunContext } from '../engine/RunContext';
import { nextChatBanner } from '../ground/bannerText';
import { CHAT_IN_SIGHT } from '../ground/hostState';

const CHAT_CHANNEL_ID = 'zqr-chat';
const CHAT_NOTICE_TYPE = 'chat';
const LINES_KEPT = 200;
/** Android drops an app's further notices once a few dozen lie in the shade, and those that say who
 * asks and who has come must get through however much a viewer writes. */
const NOTICES_KEPT = 5;

export class HostChat {
  readonly #run: RunContext;
  readonly #slot: CaptureSlot;
  readonly #notices = new Set<string>();

  constructor(run: RunContext, slot: CaptureSlot) {
    this.#run = run;
    this.#slot = slot;
    run.host.onChatMessage((viewerId, text) => void this.#receive(viewerId, text));
    ChatNotifications.setup();
    void this.#offerOverlay();

    const replies = ChatNotifications.addReplyListener((text) => this.send(text));
    const stopListening = onNoticeReply((text, noticeId) => {
      this.send(text);
      this.#withdraw(noticeId);
      run.publish({ unreadChat: Math.max(0, run.values().unreadChat - 1) });
    });
    const stopHearingTaps = onNotificationTap((notice) => {
      if (extractPushData(notice)?.type === CHAT_NOTICE_TYPE) this.openInApp();
    });
    const stopWatching = onAppActiveChange((active) => {
      if (active && run.values().isChatOpen) this.#withdrawAll();
    });
    run.life.addEventListener('abort', () => {
      stopHearingTaps();
      stopWatching();
      replies.remove();
      stopListening();
      ChatNotifications.dismissAll();
      this.#withdrawAll();
    });
  }

  async open(): Promise<void> {
    // Whoever has not found the permission in Android's settings must still be able to read.
    if (!(await ChatNotifications.openComposer())) this.openInApp();
  }

  /** Whoever reads the messages here needs no notice of them. */
  openInApp(): void {
    this.#run.publish(CHAT_IN_SIGHT);
    this.#withdrawAll();
  }

  send(typed: string): void {
    const text = typed.trim();
    if (!text) return;
    const isUnsent = !this.#run.host.sendChat(text);
    this.#note(null, text, isUnsent);
    // Whoever answers in a notice or in Android's own window sees the answer go.
    if (isUnsent) void this.#show(translate('chat.notSent'), text);
  }

  async #offerOverlay(): Promise<void> {
    if (!(await ChatNotifications.needsOverlayPermission())) return;
    showDialog({
      title: translate('chat.overlayPermTitle'),
      message: translate('chat.overlayPermBody'),
      buttons: [
        { label: translate('chat.overlayPermLater'), style: 'cancel' },
        {
          label: translate('chat.overlayPermAllow'),
          onPress: ChatNotifications.requestOverlayPermission,
        },
      ],
      until: this.#run.life,
    });
  }

  async #receive(viewerId: string, text: string): Promise<void> {
    const { host, life } = this.#run;
    if (life.aborted) return;
    const sender = host.viewerLabel(viewerId) || translate('chat.sender');
    this.#note(sender, text);
    if ((await ChatNotifications.notify(sender, text)) || life.aborted) return;
    const { isChatOpen, unreadChat } = this.#run.values();
    if (!isChatOpen) this.#run.publish({ unreadChat: unreadChat + 1 });
    await this.#show(sender, text);
  }

  async #show(title: string, text: string): Promise<void> {
    const { values, publish } = this.#run;
    if (!values().isChatOpen) {
      publish({ chatBanner: nextChatBanner(values().chatBanner, title, text) });
    }
    if (!this.#slot.isUserElsewhere) return;
    await this.#post(title, text).catch((error) => console.warn('[HOST] chat notice:', error));
  }

  async #post(title: string, text: string): Promise<void> {
    await createQuietChannel({ id: CHAT_CHANNEL_ID, name: translate('chat.title'), popsUp: true });
    const id = await postNotice({
      channelId: CHAT_CHANNEL_ID,
      title,
      body: text,
      data: { type: CHAT_NOTICE_TYPE },
      reply: { button: translate('chat.send'), placeholder: translate('chat.placeholder') },
    });
    if (this.#run.life.aborted) this.#withdraw(id);
    else this.#notices.add(id);
    for (const old of [...this.#notices].slice(0, -NOTICES_KEPT)) this.#withdraw(old);
  }

  #withdraw(noticeId: string): void {
    this.#notices.delete(noticeId);
    withdrawNotice(noticeId).catch(() => undefined);
  }

  #withdrawAll(): void {
    for (const id of [...this.#notices]) this.#withdraw(id);
  }

  #note(sender: string | null, text: string, isUnsent = false): void {
    const { chatLines } = this.#run.values();
    const line = { id: (chatLines.at(-1)?.id ?? 0) + 1, sender, text, isUnsent };
    this.#run.publish({ chatLines: newestTexts([...chatLines, line]).slice(-LINES_KEPT) });
  }
}
