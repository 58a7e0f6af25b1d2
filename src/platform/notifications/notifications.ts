// Notifications: the permission, this device's push token, and what arrives.
import * as Notifications from 'expo-notifications';
import { noticeText } from './noticeText';
import type {
  DeliveredNotification,
  Notice,
  NotificationChannel,
  QuietChannel,
} from './notificationTypes';
import { isProgressNoticeWanted, PROGRESS_NOTICE_ID } from './progressNotice';

const REPLY = 'reply';

function delivered({ request }: Notifications.Notification): DeliveredNotification {
  const { trigger } = request;
  const remote = trigger && 'remoteMessage' in trigger ? trigger.remoteMessage : null;
  return { data: request.content.data, remoteBody: remote?.data?.body };
}

/** Creates or updates a channel whose notifications show at once, also on the lock screen. It names
 * no sound, and so has the phone's own. */
export async function createAlertChannel(channel: NotificationChannel): Promise<void> {
  await Notifications.setNotificationChannelAsync(channel.id, {
    name: channel.name,
    importance: Notifications.AndroidImportance.MAX,
    vibrationPattern: channel.vibrationPattern,
    lockscreenVisibility: Notifications.AndroidNotificationVisibility.PUBLIC,
  });
}

/** "granted", "denied" or "undetermined". */
export async function notificationPermission(): Promise<string> {
  return (await Notifications.getPermissionsAsync()).status;
}

export async function askNotificationPermission(): Promise<string> {
  return (await Notifications.requestPermissionsAsync()).status;
}

export async function pushToken(projectId: string): Promise<string> {
  return (await Notifications.getExpoPushTokenAsync({ projectId })).data;
}

/** Decides which notifications show while the app is in front. */
export function decideWhatShows(shows: (notification: DeliveredNotification) => boolean): void {
  Notifications.setNotificationHandler({
    handleNotification: async (notification) => {
      if (notification.request.identifier === PROGRESS_NOTICE_ID) {
        const quiet = { shouldShowBanner: false, shouldPlaySound: false, shouldSetBadge: false };
        return { ...quiet, shouldShowList: isProgressNoticeWanted() };
      }
      const show = shows(delivered(notification));
      return {
        shouldShowBanner: show,
        shouldShowList: show,
        shouldPlaySound: show,
        shouldSetBadge: true,
      };
    },
  });
}

export function onNotification(
  listener: (notification: DeliveredNotification) => void,
): () => void {
  const subscription = Notifications.addNotificationReceivedListener((notification) =>
    listener(delivered(notification)),
  );
  return () => subscription.remove();
}

export function onNotificationTap(
  listener: (notification: DeliveredNotification) => void,
): () => void {
  const subscription = Notifications.addNotificationResponseReceivedListener((response) => {
    if (response.actionIdentifier !== REPLY) listener(delivered(response.notification));
  });
  return () => subscription.remove();
}

export async function createQuietChannel({ id, name, popsUp }: QuietChannel): Promise<void> {
  const { HIGH, DEFAULT } = Notifications.AndroidImportance;
  await Notifications.setNotificationChannelAsync(id, {
    name,
    importance: popsUp ? HIGH : DEFAULT,
    sound: null,
    enableVibrate: false,
    lockscreenVisibility: Notifications.AndroidNotificationVisibility.PRIVATE,
  });
}

/** Gives the notice's ID. Its channel must exist, and decides how it sounds. */
export async function postNotice({ channelId, reply, ...notice }: Notice): Promise<string> {
  const body = notice.body && noticeText(notice.body);
  const content = { ...notice, title: noticeText(notice.title), body };
  if (reply) {
    await Notifications.setNotificationCategoryAsync(REPLY, [
      {
        identifier: REPLY,
        buttonTitle: reply.button,
        textInput: { submitButtonTitle: reply.button, placeholder: reply.placeholder },
        options: { opensAppToForeground: false },
      },
    ]);
  }
  return Notifications.scheduleNotificationAsync({
    content: { ...content, ...(reply && { categoryIdentifier: REPLY }) },
    trigger: { channelId },
  });
}

export function withdrawNotice(id: string): Promise<void> {
  return Notifications.dismissNotificationAsync(id);
}

/** Android shows an answered notice as still sending until it is withdrawn. */
export function onNoticeReply(listener: (text: string, noticeId: string) => void): () => void {
  const subscription = Notifications.addNotificationResponseReceivedListener((response) => {
    if (response.actionIdentifier !== REPLY) return;
    listener(response.userText ?? '', response.notification.request.identifier);
  });
  return () => subscription.remove();
}
