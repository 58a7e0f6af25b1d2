// A technician's time-limited sign-in on a client station. It lives in memory only.
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { setApiToken } from '#/api/apiClient';
import { Store } from '#/common/Store';
import { Timer } from '#/common/Timer';
import { isAppActive, onAppActiveChange } from '#/platform/device/appState';

export type TechnicianSession = {
  email: string;
  /** Milliseconds since the epoch. */
  expiresAt: number;
};

export type TechnicianEndReason = 'expired' | 'background' | 'ended' | 'revoked' | 'unenrolled';

/** How long a session outlives the app's leaving the foreground. */
const BACKGROUND_GRACE_MS = 30_000;
const UNTOUCHED_MS = 60_000;

const session = new Store<TechnicianSession | null>(null);
let token: string | null = null;
let expiryTimer: ReturnType<typeof setTimeout> | undefined;
let lastEndReason: TechnicianEndReason | null = null;

export function startTechnicianSession(
  accessToken: string,
  lifetimeSeconds: number,
  email: string,
  now: number = Date.now(),
): void {
  clearTimeout(expiryTimer);
  const lifetimeMs = Math.max(0, lifetimeSeconds) * 1000;
  token = accessToken;
  lastEndReason = null;
  setApiToken(null);
  setApiToken(accessToken, { renewable: false });
  expiryTimer = setTimeout(() => endTechnicianSession('expired'), lifetimeMs);
  session.set({ email: email.trim(), expiresAt: now + lifetimeMs });
}

/** Does nothing without a running session: the first reason stays. */
export function endTechnicianSession(reason: TechnicianEndReason): void {
  if (!session.get()) return;
  clearTimeout(expiryTimer);
  token = null;
  lastEndReason = reason;
  setApiToken(null);
  session.set(null);
}

function checkTechnicianExpiry(now: number = Date.now()): void {
  const running = session.get();
  if (running && now >= running.expiresAt) endTechnicianSession('expired');
}

export const getTechnicianSession = session.get;
export const subscribeTechnicianSession = session.subscribe;

export function useTechnicianSession(): TechnicianSession | null {
  return useSyncExternalStore(session.subscribe, getTechnicianSession);
}

export function getTechnicianToken(now: number = Date.now()): string | null {
  const running = session.get();
  return running && now < running.expiresAt ? token : null;
}

export function getLastTechnicianEndReason(): TechnicianEndReason | null {
  return lastEndReason;
}

/** Minutes and seconds, "05:09". */
export function formatRemaining(ms: number): string {
  const seconds = Math.max(0, Math.ceil(ms / 1000));
  return [Math.floor(seconds / 60), seconds % 60]
    .map((part) => String(part).padStart(2, '0'))
    .join(':');
}

/** Acts, once or twice, when the app stays away longer than the grace. Timers may sleep in the
 * background, so the time away is checked again on return, by two clocks: whoever holds the device can
 * set the time of day back, and the steady clock stands still while the device sleeps. */
function createAbsenceGuard(graceMs: number, act: () => void) {
  let leftAt: { day: number; steady: number } | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const dispose = () => {
    clearTimeout(timer);
    leftAt = null;
  };
  return {
    onAppStateChange(active: boolean, now: number = Date.now()): void {
      if (active) {
        const away = leftAt
          ? Math.max(Math.abs(now - leftAt.day), performance.now() - leftAt.steady)
          : 0;
        dispose();
        if (away >= graceMs) act();
      } else if (leftAt === null) {
        leftAt = { day: now, steady: performance.now() };
        timer = setTimeout(act, graceMs);
      }
    },
    dispose,
  };
}

/** Ends the session when the app stays away longer than the grace. */
export function createBackgroundGuard(graceMs: number = BACKGROUND_GRACE_MS) {
  const absence = createAbsenceGuard(graceMs, () => endTechnicianSession('background'));
  return {
    onAppStateChange(active: boolean, now: number = Date.now()): void {
      if (active || session.get()) absence.onAppStateChange(active, now);
      if (active) checkTechnicianExpiry(now);
    },
    dispose: absence.dispose,
  };
}

function followApp(guard: ReturnType<typeof createAbsenceGuard>): () => void {
  // Whoever is guarded may have come after the app was left.
  if (!isAppActive()) guard.onAppStateChange(false);
  const stop = onAppActiveChange((inFront) => guard.onAppStateChange(inFront));
  return () => {
    stop();
    guard.dispose();
  };
}

/** For what a technician may leave open: calls `onGone` when they have left the app, or have done nothing
 * for a minute. Gives the way to say that they are doing something. */
export function useTechnicianPresence(onGone: () => void): () => void {
  const [untouched] = useState(() => new Timer());
  const close = useEffectEvent(onGone);
  useEffect(() => {
    const stop = followApp(createAbsenceGuard(BACKGROUND_GRACE_MS, () => close()));
    untouched.start(UNTOUCHED_MS, () => close());
    return () => {
      stop();
      untouched.stop();
    };
  }, [untouched]);
  return () => untouched.start(UNTOUCHED_MS, onGone);
}

/** Ends a technician session that is left in the background. */
export function useTechnicianSessionGuards(active: boolean): void {
  useEffect(() => {
    if (!active) return;
    const stop = followApp(createBackgroundGuard());
    return () => {
      stop();
      // Android ends a window in the background and lets the app live: nobody would count the time.
      if (!isAppActive()) endTechnicianSession('background');
    };
  }, [active]);
}
