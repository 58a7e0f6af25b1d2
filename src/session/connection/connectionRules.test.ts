import { captureReauthViewFor, staleCaptureReauthView } from './captureReauth';
import { classifyConnectionError } from './sessionEnd';
import {
  hostLabel,
  NO_WAITS,
  sessionSituation,
  sessionStatusText,
  videoPlaceholderSpinnerVisible,
} from './sessionSituation';

test.each([
  [new Error('HTTP 401'), 'errors.sessionExpired'],
  [new Error('ICE failed'), 'errors.p2p'],
  [new Error('service unavailable'), 'errors.p2p'],
  [new Error('connect ECONNREFUSED'), 'errors.hostNotFound'],
  [new Error('fetch: timed out'), 'errors.timeout'],
  [new Error('Network request failed'), 'errors.network'],
  [new Error('?'), 'errors.failed'],
  ['401', 'errors.failed'],
])('%s is %s', (error, key) => {
  expect(classifyConnectionError(error)).toBe(key);
});

test.each([
  ['connecting', {}, 'connecting', true],
  ['connecting', { awaitingConsent: true }, 'awaitingConsent', false],
  ['connecting', { awaitingConsent: true, captureReauth: 'pending' }, 'capturePending', false],
  ['connecting', { awaitingConsent: true, awaitingApproval: true }, 'awaitingApproval', false],
  ['reconnecting', { awaitingApproval: true }, 'awaitingApproval', false],
  ['reconnecting', { awaitingConsent: true, captureReauth: 'pending' }, 'reconnecting', true],
  ['connected', { awaitingApproval: true, awaitingConsent: true }, 'connected', true],
  ['connected', { captureReauth: 'pending' }, 'capturePending', false],
  ['failed', { awaitingApproval: true }, 'failed', false],
] as const)('%s with %j: %s', (status, waits, expected, spinner) => {
  const situation = sessionSituation(status, { ...NO_WAITS, ...waits });
  expect(situation).toBe(expected);
  expect(videoPlaceholderSpinnerVisible(situation)).toBe(spinner);
});

test('the top bar says whether a failure was somebody’s wish', () => {
  expect(sessionStatusText('failed', 'errors.endedByHost')).toBe('session.ended');
  expect(sessionStatusText('failed', null)).toBe('session.failed');
});

test('a stored name is shown for its own host only', () => {
  expect(hostLabel('111', { lastHostId: '111', lastHostName: 'Desk' })).toBe('Desk');
  expect(hostLabel('222', { lastHostId: '111', lastHostName: 'Desk' })).toBe('222');
  expect(hostLabel('111', { lastHostId: '111', lastHostName: '' })).toBe('111');
});

test.each([
  [{ pending: true, reason: 'failed' }, 'pending'],
  [{ pending: false, reason: 'failed' }, 'not_validated'],
  [{ pending: false }, 'none'],
])('a capture report %j: %s', (report, view) => {
  expect(captureReauthViewFor(report)).toBe(view);
});

test('only a pending authorisation goes stale', () => {
  expect(staleCaptureReauthView('pending')).toBe('not_validated');
  expect(staleCaptureReauthView('none')).toBe('none');
});
