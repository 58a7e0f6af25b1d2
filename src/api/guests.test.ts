/*
 * Drives the guest calls against a fake service, with fake timers and a held account token. The
 * cases cover how long to wait after a refusal, how long giving back may take, and how a wrong
 * code differs from a failure.
 */
import { FakeService } from '../../tests/unit/FakeService';
import { setApiToken } from './apiClient';
import { createGuestSession, revokeGuestSession, verifyGuestCode } from './guests';

let service: FakeService;

beforeEach(() => {
  jest.useFakeTimers();
  service = new FakeService();
  jest.spyOn(console, 'warn').mockReturnValue();
  setApiToken('held');
});

// A date becomes NaN, and a missing header is null, which `Number` turns into 0. Neither is a
// positive number, so no wait is given.
test.each([
  ['30', 30],
  ['0', undefined],
  ['Wed, 21 Oct 2026 07:28:00 GMT', undefined],
  [undefined, undefined],
])('too many, try again after %p', async (header, retryAfterSeconds) => {
  const headers: Record<string, string> = header ? { 'retry-after': header } : {};
  service.on('POST /guest/sessions', { status: 429, headers });
  await expect(createGuestSession()).rejects.toMatchObject({
    name: 'GuestRateLimitError',
    retryAfterSeconds,
  });
});

test('giving one back takes two seconds at most', async () => {
  const revoked = revokeGuestSession('host-token');
  // Two seconds is the call's own limit, well below the usual 30. The promise still resolves, as
  // the failure is only logged.
  await jest.advanceTimersByTimeAsync(2000);
  await revoked;
  expect(service.last('DELETE /guest/sessions/self').signal?.aborted).toBe(true);
});

test.each([
  [{ status: 200, body: { guestToken: 'g' } }, { guestToken: 'g' }],
  [{ status: 401 }, null],
  [{ status: 403 }, 'HTTP 403'],
])('a code answered with %j', async (answer, expected) => {
  service.on('POST /guest/sessions/12%2F3/verify', answer);
  service.on('GET /auth/me', { status: 200 });
  // Turning an error into its message lets one column hold both results and failures.
  const outcome = await verifyGuestCode('12/3', 'AB39KF').catch((error) => error.message);
  expect(outcome).toEqual(expected);
  expect(service.requests[0]?.body).toEqual({ code: 'AB39KF' });
});
