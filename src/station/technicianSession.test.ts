import { getApiToken } from '#/api/apiClient';
import {
  createBackgroundGuard,
  endTechnicianSession,
  formatRemaining,
  getLastTechnicianEndReason,
  getTechnicianSession,
  getTechnicianToken,
  startTechnicianSession,
  subscribeTechnicianSession,
} from './technicianSession';

const MINUTE = 60_000;

beforeEach(() => {
  jest.useFakeTimers({ now: 0 });
  endTechnicianSession('ended');
  startTechnicianSession('token', 900, ' t@example.org ');
});

test('a session ends at its expiry and takes its token along', () => {
  const changed = jest.fn();
  const unsubscribe = subscribeTechnicianSession(changed);
  expect(getTechnicianSession()).toEqual({ email: 't@example.org', expiresAt: 15 * MINUTE });
  expect([getTechnicianToken(15 * MINUTE - 1), getTechnicianToken(15 * MINUTE)]).toEqual([
    'token',
    null,
  ]);
  expect(getApiToken()).toBe('token');
  jest.advanceTimersByTime(15 * MINUTE);
  expect(getTechnicianSession()).toBeNull();
  expect(getApiToken()).toBeNull();
  endTechnicianSession('revoked');
  expect(getLastTechnicianEndReason()).toBe('expired');
  expect(changed).toHaveBeenCalledTimes(1);
  unsubscribe();
});

test('a new session takes over, with its own time', () => {
  jest.advanceTimersByTime(14 * MINUTE);
  startTechnicianSession('second', 900, 'u@example.org');
  jest.advanceTimersByTime(14 * MINUTE);
  expect(getApiToken()).toBe('second');
  startTechnicianSession('third', -5, 'u@example.org');
  jest.advanceTimersByTime(0);
  expect(getLastTechnicianEndReason()).toBe('expired');
});

test.each([
  [29_999, true, null],
  [30_000, true, 'background'],
  // Asleep, the app's timers don't run.
  [29_999, false, null],
  [30_000, false, 'background'],
  [15 * MINUTE, false, 'background'],
])('away for %d ms, timers running: %p', (away, timersRun, reason) => {
  const guard = createBackgroundGuard();
  guard.onAppStateChange(false);
  guard.onAppStateChange(false, 20_000);
  if (timersRun) jest.advanceTimersByTime(away);
  guard.onAppStateChange(true, away);
  expect(getLastTechnicianEndReason()).toBe(reason);
  expect(getTechnicianSession() === null).toBe(reason !== null);
  jest.advanceTimersByTime(MINUTE);
  expect(getLastTechnicianEndReason()).toBe(reason);
  guard.dispose();
});

test.each([
  ['far back, while the device slept', 0, -10 * MINUTE],
  ['back to when the app was left', MINUTE, 0],
])('a clock set %s hides no absence', (_how, awake, shown) => {
  const guard = createBackgroundGuard();
  guard.onAppStateChange(false);
  jest.clearAllTimers();
  jest.advanceTimersByTime(awake);
  guard.onAppStateChange(true, shown);
  expect(getLastTechnicianEndReason()).toBe('background');
});

test('back from a short absence, an expired session ends', () => {
  const guard = createBackgroundGuard();
  guard.onAppStateChange(false, 15 * MINUTE - 10);
  guard.onAppStateChange(true, 15 * MINUTE);
  expect(getLastTechnicianEndReason()).toBe('expired');
});

test.each([
  [15 * MINUTE, '15:00'],
  [61_001, '01:02'],
  [0, '00:00'],
  [-5, '00:00'],
  [100 * MINUTE, '100:00'],
])('%d ms remain as %s', (ms, text) => {
  expect(formatRemaining(ms)).toBe(text);
});
