// Notifications in a browser: `play.push` delivers one, which shows as a card at the top of the page;
// a click on it is a tap, `play.reply` answers it. A stand-in told to refuse denies the permission.
import { isAppActive } from '../device/appState';
import { offerPlay, standIn } from '../modules/standIns';
import type {
  DeliveredNotification,
  Notice,
  NotificationChannel,
  QuietChannel,
} from './notificationTypes';

type Listener = (notification: DeliveredNotification) => void;

const TOKEN_KEY = 'notifications.token';
const CARD_SHOWS_MS = 8000;

const received = new Set<Listener>();
const taps = new Set<Listener>();
const replies = new Set<(text: string, noticeId: string) => void>();
/** The ways to take the app's own notices off the page, by their ID. */
const notices = new Map<string, () => void>();
let lastNotice = 0;
let decision: (notification: DeliveredNotification) => boolean = () => true;

offerPlay('push', (data: unknown, title = 'Notification') => {
  const notification = { data, remoteBody: undefined };
  const shows = decision(notification);
  for (const listener of received) listener(notification);
  if (shows) showCard(notification, title);
});

offerPlay('reply', (text: string) => {
  for (const listener of replies) listener(text, String(lastNotice));
});

/** Gives the way to take the card away before its time. */
function showCard(
  notification: DeliveredNotification,
  title: string,
  onFaded?: () => void,
): () => void {
  standIn('notifications').use(`show ${JSON.stringify(notification.data)}`);
  const card = document.createElement('button');
  card.textContent = title;
  card.style.cssText =
    'position:fixed;top:12px;left:50%;transform:translateX(-50%);z-index:9999;padding:12px 20px;' +
    'width:max-content;max-width:calc(100vw - 104px);' +
    'border:0;border-radius:12px;background:#1c2740;color:#f8fafc;font:13px sans-serif;' +
    'box-shadow:0 4px 16px rgba(0,0,0,.4);cursor:pointer';
  card.addEventListener('click', () => {
    card.remove();
    for (const listener of taps) listener(notification);
  });
  document.body.append(card);
  const timer = setTimeout(() => {
    card.remove();
    onFaded?.();
  }, CARD_SHOWS_MS);
  return () => {
    clearTimeout(timer);
    card.remove();
  };
}

/** Browsers have no channels. */
export async function createAlertChannel(channel: NotificationChannel): Promise<void> {
  standIn('notifications').use(`channel ${channel.id}`);
}

/** "granted", "denied" or "undetermined". */
export async function notificationPermission(): Promise<string> {
  return standIn('notifications').mood === 'refuses' ? 'undetermined' : 'granted';
}

export async function askNotificationPermission(): Promise<string> {
  standIn('notifications').use('ask permission');
  return standIn('notifications').mood === 'refuses' ? 'denied' : 'granted';
}

/** The same for every run in one browser profile, as a phone's is. */
export async function pushToken(_projectId: string): Promise<string> {
  standIn('notifications').use('token');
  const stored = window.localStorage.getItem(TOKEN_KEY);
  const token = stored ?? `browser-${Math.random().toString(36).slice(2)}`;
  window.localStorage.setItem(TOKEN_KEY, token);
  return token;
}

/** Decides which notifications show while the app is in front. */
export function decideWhatShows(shows: (notification: DeliveredNotification) => boolean): void {
  decision = shows;
}

export function onNotification(listener: Listener): () => void {
  received.add(listener);
  return () => void received.delete(listener);
}

export function onNotificationTap(listener: Listener): () => void {
  taps.add(listener);
  return () => void taps.delete(listener);
}

export async function createQuietChannel(channel: QuietChannel): Promise<void> {
  standIn('notifications').use(`channel ${channel.id}`);
}

/** Gives the notice's ID. */
export async function postNotice({ title, body, data }: Notice): Promise<string> {
  lastNotice += 1;
  const id = String(lastNotice);
  const notification = { data, remoteBody: undefined };
  if (standIn('notifications').obeys('post') && (!isAppActive() || decision(notification))) {
    const text = body ? `${title} · ${body}` : title;
    notices.set(
      id,
      showCard(notification, text, () => notices.delete(id)),
    );
  }
  return id;
}

export async function withdrawNotice(id: string): Promise<void> {
  notices.get(id)?.();
  notices.delete(id);
}

export function onNoticeReply(listener: (text: string, noticeId: string) => void): () => void {
  replies.add(listener);
  return () => void replies.delete(listener);
}
