// What both platforms' notifications have in common.

export type NotificationChannel = {
  id: string;
  name: string;
  /** Milliseconds: wait, vibrate, pause, vibrate. */
  vibrationPattern: number[];
};

export type DeliveredNotification = {
  /** The data that came with the notification itself. */
  data: unknown;
  /** The body of the push message behind it, when it has one. */
  remoteBody: unknown;
};
