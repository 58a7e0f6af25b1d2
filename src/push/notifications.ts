// Loading this module puts the app's rules for arriving notifications in force. The account session
// and the shell each take a slot here to act on them.
import {
  decideWhatShows,
  onNotification,
  onNotificationTap,
} from '#/platform/notifications/notifications';
import {
  asksForAuthCheck,
  extractPushData,
  type PushPayload,
  shouldPresentInForeground,
} from './notificationData';

// One silent notification can be reported twice.
const AUTH_CHECK_SPACING_MS = 2000;

type NavigationHandler = (route: 'devices', data: PushPayload) => void;

let authCheckHandler: (() => void) | null = null;
let lastAuthCheckAt = Number.NEGATIVE_INFINITY;
let navigationHandler: NavigationHandler | null = null;

export function setAuthCheckHandler(handler: (() => void) | null): void {
  authCheckHandler = handler;
  lastAuthCheckAt = Number.NEGATIVE_INFINITY;
}

export function triggerAuthCheck(now: number = performance.now()): void {
  if (!authCheckHandler || now - lastAuthCheckAt < AUTH_CHECK_SPACING_MS) return;
  lastAuthCheckAt = now;
  authCheckHandler();
}

export function applyPushSideEffects(data: unknown): void {
  try {
    if (asksForAuthCheck(data)) triggerAuthCheck();
  } catch {
    // A notification shows whatever becomes of the check.
  }
}

export function setPushNavigationHandler(handler: NavigationHandler | null): void {
  navigationHandler = handler;
}

/** A tap leads to the device list, whatever the notification carried. */
export function handlePushNavigation(data?: PushPayload): 'devices' {
  navigationHandler?.('devices', data ?? {});
  return 'devices';
}

/** Gives the way to stop listening. */
export function setupPushResponseListener(): () => void {
  return onNotificationTap((notification) => {
    handlePushNavigation(extractPushData(notification));
  });
}

decideWhatShows((notification) => {
  const data = extractPushData(notification);
  applyPushSideEffects(data);
  return shouldPresentInForeground(data);
});
onNotification((notification) => applyPushSideEffects(extractPushData(notification)));
