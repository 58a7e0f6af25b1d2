// A transfer's progress as one silent notification that is written over. It can be swiped away, so
// that none is stuck on the phone should the app be killed under it.
import * as Notifications from 'expo-notifications';
import { TaskChain } from '#/common/TaskChain';
import type { AppModules } from '../modules/appModules';
import { noticeText } from './noticeText';

export const PROGRESS_NOTICE_ID = 'zqr-transfer';
const CHANNEL_ID = 'zqr-transfers';
/** Android drops an app's notifications when they come faster than a few a second. */
const COUNT_EVERY_MS = 1000;

const calls = new TaskChain();
let shown: { wording: string; at: number } | null = null;

/** Asked when the notification is about to appear, which may be after its transfer has ended. */
export const isProgressNoticeWanted = (): boolean => shown !== null;

async function show(title: string, body: string): Promise<void> {
  const wording = title + body.replace(/\d+/g, '');
  if (shown?.wording === wording && Math.abs(Date.now() - shown.at) < COUNT_EVERY_MS) return;
  shown = { wording, at: Date.now() };
  await calls.run(() =>
    Notifications.scheduleNotificationAsync({
      identifier: PROGRESS_NOTICE_ID,
      content: { title: noticeText(title), body, sound: false, autoDismiss: false },
      trigger: { channelId: CHANNEL_ID },
    }),
  );
}

export const progressNotice: AppModules['TransferSync'] = {
  start(name, title, text) {
    const importance = Notifications.AndroidImportance.LOW;
    const channel = calls.run(() =>
      Notifications.setNotificationChannelAsync(CHANNEL_ID, { name, importance, showBadge: false }),
    );
    return Promise.all([channel, show(title, text)]);
  },
  update: show,
  stop() {
    shown = null;
    return calls.run(() => Notifications.dismissNotificationAsync(PROGRESS_NOTICE_ID));
  },
};
