/*
 * Checks how machine records are read and how failures of calls about one machine are sorted into
 * kinds. IDs with a slash show that it is encoded and doesn't split the path.
 */
import { FakeService } from '../../tests/unit/FakeService';
import { ApiError, apiErrorFrom } from './ApiError';
import {
  apiDeleteDevice,
  apiGetDevices,
  apiNotifyDevice,
  apiWakeDevice,
  isRegisteredToAnotherAccount,
} from './machines';

let service: FakeService;
beforeEach(() => {
  service = new FakeService();
});

test('reads the list as it comes, and skips what is no machine', async () => {
  const machine = {
    id: 'm1',
    clientId: '123456789',
    name: 'PC',
    hostname: null,
    platform: 'windows',
    deviceType: 'desktop',
    isOnline: true,
    lastSeenAt: null,
    beingControlled: false,
    clientStation: false,
  };
  // Some services number their records.
  const sparse = { id: 2, clientId: '234567891', deviceType: 'fridge' };
  // The empty entry has neither ID and is dropped without failing the list.
  service.on('GET /machines', { status: 200, body: { data: [machine, {}, sparse] } });
  const [first, second, ...rest] = await apiGetDevices();
  expect(first).toEqual(machine);
  // The number 2 becomes the text '2', and missing fields take their defaults. 'fridge' is no
  // known type, so the key is left out, which `toEqual` treats like undefined.
  expect(second).toEqual({
    ...machine,
    ...sparse,
    id: '2',
    name: null,
    platform: '',
    isOnline: false,
    deviceType: undefined,
  });
  expect(rest).toEqual([]);
  // A reply without a list throws, so it can't pass for an account with no machines.
  service.on('GET /machines', { status: 204 });
  await expect(apiGetDevices()).rejects.toThrow();
});

// Only waking gives 400 a meaning of its own; notifying reports it as UNKNOWN with the status.
// Where no message is passed, the kind serves as the message, hence the doubled words.
test.each([
  [{ status: 400 }, 'NO_MAC: NO_MAC', 'UNKNOWN: HTTP 400'],
  [{ status: 404 }, 'NOT_FOUND: NOT_FOUND', 'NOT_FOUND: NOT_FOUND'],
  [{ status: 500, body: 'broken' }, 'UNKNOWN: HTTP 500', 'UNKNOWN: HTTP 500'],
  ['unreachable', 'UNKNOWN: UNKNOWN', 'UNKNOWN: UNKNOWN'],
] as const)('waking and notifying answered with %j', async (answer, wake, notify) => {
  service.on('POST /machines/a%2Fb/wake', answer);
  service.on('POST /machines/a%2Fb/notify', answer);
  const outcome = (call: Promise<void>) => call.catch(({ kind, message }) => `${kind}: ${message}`);
  expect(await outcome(apiWakeDevice('a/b'))).toBe(wake);
  expect(await outcome(apiNotifyDevice('a/b'))).toBe(notify);
});

test('a removed machine is one part of its path', async () => {
  service.on('DELETE /machines/a%2Fb', { status: 204 });
  await apiDeleteDevice('a/b');
});

// Three things must hold together: an `ApiError`, status 403 or 409, and the phrase in detail or
// message, in upper or lower case. The last three rows each break one of them.
test.each([
  [apiErrorFrom(409, '{"detail":"Device registered to another account."}'), true],
  [apiErrorFrom(403, 'REGISTERED TO ANOTHER ACCOUNT'), true],
  [apiErrorFrom(400, 'registered to another account'), false],
  [new ApiError(409, 'taken'), false],
  [new Error('registered to another account'), false],
])('another account has this phone: %s', (error, expected) => {
  expect(isRegisteredToAnotherAccount(error)).toBe(expected);
});
