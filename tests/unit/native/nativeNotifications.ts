// The Kotlin under the notification library's JavaScript, in a build without a push configuration.
import { DeviceEventEmitter } from 'react-native';
import { crashes, offerExpoModule, sendEvent } from './bridge';

type Channel = { name: string; sound?: string | null };
type Notice = {
  content: { title?: string; body?: string; categoryIdentifier?: string };
  channelId?: string;
};

/** Each of a notice's buttons carries the notice twice, two bytes a letter, in one call to the system. */
const MOST_LETTERS = 200_000;

const ONLY_LOADED = [
  'ExpoBackgroundNotificationTasksModule',
  'ExpoBadgeModule',
  'ExpoNotificationChannelGroupManager',
  'ExpoTopicSubscriptionModule',
];

const fresh = () => ({
  /** The user's answer to whether the app may notify. */
  allowed: true,
  channels: new Map<string, Channel>(),
  /** The buttons that notices of a category have. */
  categories: new Map<string, { identifier: string; textInput?: object }[]>(),
  /** Android takes the app for being in front, also for 0.7 s after it has left, and asks it what may show. */
  isAppAsked: false,
  /** What lies in the phone's notification shade, by identifier. */
  shown: new Map<string, Notice>(),
});

export const notices = fresh();
export const resetNotices = () => Object.assign(notices, fresh());

function respond(identifier: string, { content }: Notice, response: object): void {
  const notification = { date: Date.now(), request: { identifier, content, trigger: null } };
  sendEvent('onDidReceiveNotificationResponse', { notification, ...response });
}

export function tapNotice(notice: Notice): void {
  respond('tapped', notice, { actionIdentifier: 'expo.modules.notifications.actions.DEFAULT' });
}

/** The user types into the field of a notice that shows, and sends it. */
export function answerNotice(id: string, userText: string): void {
  const notice = notices.shown.get(id);
  const buttons = notices.categories.get(notice?.content.categoryIdentifier ?? '');
  const field = buttons?.find(({ textInput }) => textInput);
  if (!notice || !field) throw new Error('There is no such notice with a field');
  respond(id, notice, { actionIdentifier: field.identifier, userText });
}

const listen = (name: string, listener: () => void) =>
  DeviceEventEmitter.addListener(name, listener);

/** Each waits for the app's word on whether it shows. */
const held = new Map<string, Notice>();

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
  offerExpoModule('ExpoNotificationCategoriesModule', {
    setNotificationCategoryAsync: async (id: string, buttons: { identifier: string }[]) =>
      void notices.categories.set(id, buttons),
  });
  offerExpoModule('ExpoNotificationsHandlerModule', {
    addListener: listen,
    async handleNotificationAsync(
      id: string,
      behavior: { shouldShowBanner: boolean; shouldShowList: boolean },
    ) {
      const notice = held.get(id);
      held.delete(id);
      if (notice && (behavior.shouldShowBanner || behavior.shouldShowList)) {
        notices.shown.set(id, notice);
      }
    },
  });
  offerExpoModule('ExpoNotificationScheduler', {
    async scheduleNotificationAsync(
      id: string,
      content: Notice['content'],
      trigger: { channelId?: string } | null,
    ) {
      if (JSON.stringify(content).length > MOST_LETTERS) {
        crashes.push(new Error('TransactionTooLargeException'));
      }
      const notice = { content, channelId: trigger?.channelId };
      if (!notices.allowed) return id;
      if (notices.isAppAsked) {
        held.set(id, notice);
        const notification = { date: Date.now(), request: { identifier: id, content, trigger } };
        sendEvent('onHandleNotification', { id, notification });
      } else {
        notices.shown.set(id, notice);
      }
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
  offerExpoModule('ExpoNotificationsEmitter', {
    getLastNotificationResponse: () => null,
    addListener: listen,
  });
  for (const name of ONLY_LOADED) offerExpoModule(name, {});
}
