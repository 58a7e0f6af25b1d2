// Notifications in a browser: `play.push` delivers one, which shows as a card at the top of the page;
// a click on it is a tap. A stand-in told to refuse denies the permission.

import { offerPlay, standIn } from '../modules/standIns';
import type { DeliveredNotification, NotificationChannel } from './notificationTypes';

type Listener = (notification: DeliveredNotification) => void;

const TOKEN_KEY = 'notifications.token';
const CARD_SHOWS_MS = 8000;

const received = new Set<Listener>();
const taps = new Set<Listener>();
let decision: (notification: DeliveredNotification) => boolean = () => true;

offerPlay('push', (data: unknown, title = 'Notification') => {
  const notification = { data, remoteBody: undefined };
  const shows = decision(notification);
  for (const listener of received) listener(notification);
  if (shows) showCard(notification, title);
});

function showCard(notification: DeliveredNotification, title: string): void {
  standIn('notifications').use(`show ${JSON.stringify(notification.data)}`);
  const card = document.createElement('button');
  card.textContent = title;
  card.style.cssText =
    'position:fixed;top:12px;left:50%;transform:translateX(-50%);z-index:9999;padding:12px 20px;' +
    'border:0;border-radius:12px;background:#1c2740;color:#f8fafc;font:15px sans-serif;' +
    'box-shadow:0 4px 16px rgba(0,0,0,.4);cursor:pointer';
  card.addEventListener('click', () => {
    card.remove();
    for (const listener of taps) listener(notification);
  });
  document.body.append(card);
  setTimeout(() => card.remove(), CARD_SHOWS_MS);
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
