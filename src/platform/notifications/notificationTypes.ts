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

/** A channel without sound or vibration, whose texts the lock screen hides. */
export type QuietChannel = { id: string; name: string; popsUp: boolean };

/** A notification that the app posts itself, at once. */
export type Notice = {
  channelId: string;
  title: string;
  body?: string | undefined;
  data: Record<string, string>;
  /** Gives it a field in which the user answers. */
  reply?: { button: string; placeholder: string };
};
