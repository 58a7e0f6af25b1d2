import { FakeService } from '../../tests/unit/FakeService';
import { setApiToken } from './apiClient';
import {
  createGuestSession,
  fetchGuestTurnIceServers,
  revokeGuestSession,
  verifyGuestCode,
} from './guests';

let service: FakeService;
let warn: jest.SpyInstance;

beforeEach(() => {
  jest.useFakeTimers();
  service = new FakeService();
  warn = jest.spyOn(console, 'warn').mockReturnValue();
  setApiToken('held');
});
afterEach(() => warn.mockRestore());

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

test('a phone hosts without a relay when it gets none', async () => {
  const relay = { urls: ['turn:t.example'], username: 'u', credential: 'c' };
  service.on('POST /guest/sessions/turn-credentials', { status: 200, body: relay });
  const [stun, turn] = await fetchGuestTurnIceServers('host-token');
  expect(turn).toEqual(relay);
  expect(service.requests[0]?.bearer).toBe('host-token');
  for (const answer of [
    { status: 500 },
    { status: 200, body: 'no JSON' },
    { status: 200, body: {} },
  ]) {
    service.on('POST /guest/sessions/turn-credentials', answer);
    expect(await fetchGuestTurnIceServers('host-token')).toEqual([stun]);
  }
  expect(warn).toHaveBeenCalledTimes(3);
});

test('giving one back takes two seconds at most', async () => {
  const revoked = revokeGuestSession('host-token');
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
  const outcome = await verifyGuestCode('12/3', 'AB39KF').catch((error) => error.message);
  expect(outcome).toEqual(expected);
  expect(service.requests[0]?.body).toEqual({ code: 'AB39KF' });
});
