// The Kotlin under the notification library's JavaScript, in a build without a push configuration.
import { crashes, offerExpoModule } from './bridge';

type Channel = { name: string; sound?: string | null };
export type Notice = { content: { title?: string; body?: string }; channelId?: string };

const ONLY_LOADED = [
  'ExpoBackgroundNotificationTasksModule',
  'ExpoBadgeModule',
  'ExpoNotificationCategoriesModule',
  'ExpoNotificationChannelGroupManager',
  'ExpoNotificationsHandlerModule',
  'ExpoTopicSubscriptionModule',
];

const fresh = () => ({
  /** The user's answer to whether the app may notify. */
  allowed: true,
  channels: new Map<string, Channel>(),
  /** What lies in the phone's notification shade, by identifier. */
  shown: new Map<string, Notice>(),
});

export const notices = fresh();
export const resetNotices = () => Object.assign(notices, fresh());

async function permission() {
  const granted = notices.allowed;
  return { status: granted ? 'granted' : 'denied', granted, canAskAgain: false, expires: 'never' };
}

export function offerNotifications(): void {
  offerExpoModule('ExpoNotificationPermissionsModule', {
    getPermissionsAsync: permission,
    requestPermissionsAsync: permission,
  });
  offerExpoModule('ExpoNotificationChannelManager', {
    async setNotificationChannelAsync(id: string, channel: Channel) {
      // Any text is the name of a sound file, and the app brings none.
      if (channel.sound) crashes.push(new Error(`Custom sound '${channel.sound}' not found`));
      notices.channels.set(id, channel);
      return { id, ...channel };
    },
  });
  offerExpoModule('ExpoNotificationScheduler', {
    async scheduleNotificationAsync(
      id: string,
      content: Notice['content'],
      trigger: { channelId?: string } | null,
    ) {
      if (notices.allowed) notices.shown.set(id, { content, channelId: trigger?.channelId });
      return id;
    },
  });
  offerExpoModule('ExpoNotificationPresenter', {
    dismissNotificationAsync: async (id: string) => void notices.shown.delete(id),
  });
  offerExpoModule('ExpoPushTokenManager', {
    getDevicePushTokenAsync: () => Promise.reject(new Error('Unable to get a push token')),
  });
  offerExpoModule('NotificationsServerRegistrationModule', {
    getRegistrationInfoAsync: async () => null,
  });
  offerExpoModule('ExpoNotificationsEmitter', { getLastNotificationResponse: () => null });
  for (const name of ONLY_LOADED) offerExpoModule(name, {});
}
