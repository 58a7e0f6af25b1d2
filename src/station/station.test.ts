/*
 * Takes a phone through its life as a client station, from enrolment over token renewal, hosting
 * and a technician's unlocking to the end of the enrolment, against a fake service whose replies
 * are set by method and path. The imported stores keep their state from test to test, so the
 * station and the storage are emptied before each one. Timers are faked, so a call that waits for
 * time to pass ends only while `end` moves the clock. A typical test saves a station, sets the
 * replies, makes a call, and then compares its outcome, the station's snapshot and the requests
 * sent.
 */
import { getApiToken } from '#/api/apiClient';
import { loadSettings, patchSettings } from '#/settings/settingsStore';
import { FakeService, jwt } from '../../tests/unit/FakeService';
import { faults, stored } from '../../tests/unit/secureStorage';
import {
  enrollClientStation,
  enrollErrorFor,
  leaveRevokedStation,
  unenrollClientStation,
} from './enrollment';
import {
  buildClientStationQrPayload,
  normalizeEnrollmentCode,
  parseClientStationQrPayload,
} from './enrollmentCode';
import {
  getStationMachineToken,
  registerStationHost,
  renewStationToken,
  stationFetch,
} from './stationApi';
import {
  clearStation,
  getStationSnapshot,
  getStoredMachineToken,
  loadStation,
  STATION_SECRET_KEY,
  saveStation,
} from './stationStore';
import { getLastTechnicianEndReason, getTechnicianSession } from './technicianSession';
import { unlockTechnician } from './technicianUnlock';

// The factory returns the very module from which `stored` and `faults` are imported, so the tests
// look into the same storage that the stores write to.
jest.mock('#/platform/storage/secureStorage', () =>
  jest.requireActual('../../tests/unit/secureStorage'),
);

const RENEW = 'POST /machines/prelogin/token';
const ENROLL = 'POST /machines/client-station/enroll';
const REGISTER = 'POST /machines/host/register';
const STEP_UP = 'POST /auth/step-up';
const CODE = '0123-4567-89AB-CDEF';
/**
 * The slash in the machine id is deliberate: the path for ending the enrolment must carry it as
 * m%2F1.
 */
const BASE = { machineId: 'm/1', clientId: '123456789' };

/**
 * The expiry is in whole seconds and follows the faked clock: at 1,800,000,000 seconds, 200
 * seconds left gives an exp of 1,800,000,200.
 */
function machineToken(secondsLeft: number, claims = {}): string {
  const exp = Math.floor(Date.now() / 1000) + secondsLeft;
  return jwt({ exp, ...claims });
}

/** Lets the clock go on until a call has ended. */
async function end<Result>(call: Promise<Result>): Promise<Result> {
  // Both outcomes set the flag, so the loop also stops for a call that fails. The call itself is
  // returned, and its error still reaches the test.
  let ended = false;
  call.then(
    () => (ended = true),
    () => (ended = true),
  );
  while (!ended) await jest.advanceTimersByTimeAsync(10);
  return call;
}
/**
 * Puts any outcome into one string that a table can hold: "done", or the error's name and its
 * code, with the message where there is no code. Retry minutes follow without a space, as in
 * "StepUpError LOCKED5".
 */
const codeOf = (call: Promise<unknown>) =>
  end(call).then(
    () => 'done',
    ({ name, code, message, retryAfterMinutes = '' }) =>
      `${name} ${code ?? message}${retryAfterMinutes}`,
  );

let service: FakeService;

beforeAll(() => jest.useFakeTimers());
// The order matters. Read faults left by the last test are reset before the station is cleared,
// and the clock is set after that, because `end` moves it on.
beforeEach(async () => {
  faults.reads = 0;
  service = new FakeService();
  await end(clearStation());
  // A full second, so that the tokens' seconds don't depend on when the tests run.
  jest.setSystemTime(1_800_000_000_000);
  stored.clear();
});

describe('the stored identity', () => {
  // A record that makes no sense still counts as present, but with no identity and with the server
  // state denied. It is not the same as having no station at all.
  test.each([
    ['none', null, { load: 'absent', identity: null, server: 'unknown' }],
    [
      'one of an older version',
      '{"machineId":"m","clientId":"c"}',
      { load: 'present', identity: { ownerUserId: null, enrolledAt: '' }, server: 'unknown' },
    ],
    [
      'one that makes no sense',
      '{"machineId":1,"clientId":"c"}',
      { load: 'present', identity: null, server: 'denied' },
    ],
  ])('%s', async (_name, text, expected) => {
    // Emptying the module registry gives a store that has loaded nothing yet. It also gives that
    // store a new storage module, so the record has to be put into the copy fetched here and not
    // into the imported `stored`.
    jest.resetModules();
    const storage = jest.requireActual('../../tests/unit/secureStorage');
    if (text) storage.stored.set('zqr_cs_identity', text);
    // The token is there in every row, yet it is handed out only where the identity could be read.
    storage.stored.set('zqr_cs_machine_token', 'token');
    const store = jest.requireActual<typeof import('./stationStore')>('./stationStore');
    expect(await store.loadStation()).toMatchObject(expected);
    expect(store.getStoredMachineToken()).toBe(expected.identity ? 'token' : null);
  });
});

test('enrolling keeps what the service gave, and the run needs no storage to know it', async () => {
  const token = machineToken(3600, { sub: 'owner' });
  // The reply names no client id, so the device's own is kept. The owner comes from the token's
  // sub claim.
  const reply = { machineId: 'm/1', machineToken: token, machineSecret: 'secret' };
  service.on(ENROLL, { status: 200, body: reply });
  const device = { clientId: '123456789', hostname: 'x'.repeat(300), osVersion: null };
  const identity = await end(enrollClientStation(CODE.toLowerCase(), device));
  expect(identity).toMatchObject({ ...BASE, ownerUserId: 'owner' });
  expect(service.requests[0]).toMatchObject({
    bearer: null,
    body: { code: '0123456789ABCDEF', clientId: '123456789', hostname: 'x'.repeat(255) },
  });
  expect(stored.get(STATION_SECRET_KEY)).toBe('secret');
  // From here on reads fail, so the identity that loadStation gives can only come from memory.
  faults.reads = 9;
  expect(await loadStation()).toEqual({ load: 'present', identity, server: 'unknown' });
});

test('an enrolment that fails changes nothing', async () => {
  const device = { clientId: '123456789' };
  // "U" is no symbol of a code and one symbol is too short, so this fails before a request is
  // made.
  expect(await codeOf(enrollClientStation('U', device))).toBe('StationError CODE_FORMAT');
  expect(service.calls).toEqual([]);
  service.on(ENROLL, 'unreachable');
  expect(await codeOf(enrollClientStation(CODE, device))).toBe('StationError NETWORK');
  // A 200 without a token and a secret is no enrolment either; it ends as SERVER_ERROR and nothing
  // is saved.
  service.on(ENROLL, { status: 200, body: { machineId: 'm' } });
  expect(await codeOf(enrollClientStation(CODE, device))).toBe('StationError SERVER_ERROR');
  expect([400, 401, 404, 409, 429, 500].map(enrollErrorFor)).toEqual([
    'CODE_FORMAT',
    'CODE_INVALID',
    'CODE_INVALID',
    'CLIENT_ID_TAKEN',
    'RATE_LIMITED',
    'SERVER_ERROR',
  ]);
  expect(getStationSnapshot().load).toBe('absent');
});

describe('the machine token', () => {
  // With 200 seconds left the token is due for renewal, while the 301 of the next test are still
  // enough. Only a refusal takes the token away; after an unreachable, unreadable or absent answer
  // the old one stays in use. In the fourth column "old" stands for the token saved at the start.
  test.each([
    ['renewed', { status: 200, body: { machineToken: 'new' } }, 'fresh', 'new', 'unknown'],
    ['refused', { status: 403 }, 'revoked', null, 'denied'],
    ['out of reach', 'unreachable', 'transient', 'old', 'unknown'],
    ['not understood', { status: 200, body: 'new' }, 'transient', 'old', 'unknown'],
    ['never answered', null, 'transient', 'old', 'unknown'],
  ] as const)('%s', async (_name, answer, result, usable, server) => {
    await end(saveStation(BASE, machineToken(200), 'secret'));
    const old = getStoredMachineToken();
    if (answer) service.on(RENEW, answer);
    const [renewed, token] = await end(
      Promise.all([renewStationToken(), getStationMachineToken()]),
    );
    expect(renewed).toBe(result);
    expect(token).toBe(usable === 'old' ? old : usable);
    expect(getStationSnapshot().server).toBe(server);
    // Two callers asked at the same time, and a single request must serve them both.
    expect(service.requests.map(({ body }) => body)).toEqual([
      { machineClientId: '123456789', machineSecret: 'secret' },
    ]);
  });

  test('one that is still good is used as it is', async () => {
    const token = machineToken(301);
    await end(saveStation(BASE, token, 'secret'));
    expect(await getStationMachineToken()).toBe(token);
    expect(service.calls).toEqual([]);
  });

  test('a renewal that answers after the station was left changes nothing', async () => {
    await end(saveStation(BASE, machineToken(200), 'secret'));
    const renewal = renewStationToken();
    // Lets the renewal send its request before the station is cleared, so that the answer arrives
    // for a station that is gone. Were the late token kept, its key would show up in the storage.
    await jest.advanceTimersByTimeAsync(0);
    await end(clearStation());
    service.last(RENEW).answer({ status: 200, body: { machineToken: 'late' } });
    expect(await end(renewal)).toBe('revoked');
    expect(getStoredMachineToken()).toBeNull();
    expect([...stored.keys()]).toEqual([]);
  });

  test('after a 401 a call is repeated once, only with a new token', async () => {
    await end(saveStation(BASE, machineToken(3600), 'secret'));
    service.on('GET /x', { status: 401 });
    service.on(RENEW, 'unreachable');
    expect((await end(stationFetch('/x'))).status).toBe(401);
    service.on(RENEW, { status: 200, body: { machineToken: 'new' } });
    await end(stationFetch('/x'));
    // The first fetch makes two calls, since without a new token there is nothing to repeat with.
    // The second makes three and stops there, although the repeated GET gets a 401 again.
    expect(service.calls).toEqual(['GET /x', RENEW, 'GET /x', RENEW, 'GET /x']);
    expect(service.last('GET /x').bearer).toBe('new');
  });
});

describe('leaving a station that the service may have forgotten', () => {
  // The enrolment is dropped only when the service refuses the secret. In the last row it would
  // refuse too, but the secret can't be read, so nothing is proved and the station stays.
  test.each([
    ['it has', { status: 401 }, 0, 'done', 'absent'],
    [
      'it has not',
      { status: 200, body: { machineToken: 'new' } },
      0,
      'StationError STILL_ENROLLED',
      'present',
    ],
    ['nobody can tell', 'unreachable', 0, 'StationError NETWORK', 'present'],
    ['the secret can not be read', { status: 401 }, 1, 'StationError NETWORK', 'present'],
  ] as const)('%s', async (_name, answer, failingReads, outcome, load) => {
    await end(saveStation(BASE, machineToken(3600), 'secret'));
    service.on(RENEW, answer);
    // Set after the station is saved, so that the failure hits the reading of the secret.
    faults.reads = failingReads;
    expect(await codeOf(leaveRevokedStation())).toBe(outcome);
    expect(getStationSnapshot()).toMatchObject({ load, server: 'unknown' });
    expect(stored.has(STATION_SECRET_KEY)).toBe(load === 'present');
  });

  // A secret that is missing, unlike one that can't be read, settles the matter without asking the
  // service.
  test('the secret is gone', async () => {
    await end(saveStation(BASE, machineToken(3600), 'secret'));
    stored.delete(STATION_SECRET_KEY);
    expect(await codeOf(leaveRevokedStation())).toBe('done');
    expect(service.calls).toEqual([]);
  });

  test('accepting its owner unasked does not turn into accepting anybody', async () => {
    await end(saveStation(BASE, machineToken(3600), 'secret'));
    await end(patchSettings({ autoAccept: true }));
    service.on(RENEW, { status: 401 });
    await end(leaveRevokedStation());
    expect(await end(loadSettings())).toMatchObject({ autoAccept: false });
  });
});

const RENEWED = { status: 200, body: { machineToken: jwt({ exp: 4e9 }) } };

// A 200 confirms the station only if it says clientStation. A 401 counts as a denial when the
// token could be renewed; with the renewal out of reach it leaves the state unknown. A 403 denies
// at once, and a 500 says nothing about the station.
test.each([
  [{ status: 200, body: { clientStation: true } }, RENEWED, 'done', 'confirmed'],
  [{ status: 200, body: {} }, RENEWED, 'done', 'denied'],
  [{ status: 401 }, RENEWED, 'Error HTTP 401', 'denied'],
  [{ status: 401 }, 'unreachable', 'Error HTTP 401', 'unknown'],
  [{ status: 403 }, 'unreachable', 'Error HTTP 403', 'denied'],
  [{ status: 500 }, RENEWED, 'Error HTTP 500', 'unknown'],
] as const)(
  'hosting answered with %j, a renewal with %j',
  async (answer, renewal, outcome, server) => {
    await end(saveStation(BASE, machineToken(3600), 'secret'));
    service.on(RENEW, renewal);
    service.on(REGISTER, answer);
    const registered = registerStationHost({
      clientId: '123456789',
      platform: 'android',
      deviceType: 'phone',
      agent: 'android/1',
      agentCaps: [],
    });
    expect(await codeOf(registered)).toBe(outcome);
    expect(getStationSnapshot().server).toBe(server);
  },
);

describe('a technician', () => {
  const unlock = (password = 'secret', code = ' 123456 ') =>
    unlockTechnician(' t@example.org ', password, code);

  // Only a 401 without a code and the code NOT_A_CLIENT_STATION speak against the station itself;
  // wrong credentials and locks leave its state alone. A 403 with nothing but retry minutes is
  // told apart from STEP_UP_LOCKED. A 200 that lacks expiresIn opens no session.
  test.each([
    [
      { status: 401, body: { code: 'STEP_UP_INVALID_CREDENTIALS' } },
      'INVALID_CREDENTIALS',
      'unknown',
    ],
    [
      { status: 401, body: { code: 'STEP_UP_SECOND_FACTOR_REQUIRED' } },
      'SECOND_FACTOR_REQUIRED',
      'unknown',
    ],
    [{ status: 403, body: { code: 'STEP_UP_LOCKED', retryAfterMinutes: 5 } }, 'LOCKED5', 'unknown'],
    [{ status: 403, body: { retryAfterMinutes: 10 } }, 'ACCOUNT_LOCKED10', 'unknown'],
    [{ status: 403, body: { code: 'NOT_A_CLIENT_STATION' } }, 'NOT_A_CLIENT_STATION', 'denied'],
    [{ status: 401 }, 'NOT_A_CLIENT_STATION', 'denied'],
    [{ status: 429 }, 'RATE_LIMITED', 'unknown'],
    [{ status: 500 }, 'UNKNOWN', 'unknown'],
    [{ status: 200, body: { accessToken: 't' } }, 'UNKNOWN', 'unknown'],
    ['unreachable', 'NETWORK', 'unknown'],
  ] as const)('refused with %j', async (answer, code, server) => {
    await end(saveStation(BASE, machineToken(3600), 'secret'));
    service.on(STEP_UP, answer);
    service.on(RENEW, RENEWED);
    expect(await codeOf(unlock())).toBe(`StepUpError ${code}`);
    expect(getStationSnapshot().server).toBe(server);
    expect(getTechnicianSession()).toBeNull();
  });

  test.each([
    ['is renewed', RENEWED, 'done', 'unknown'],
    ['is renewed no more', { status: 401 }, 'StepUpError NOT_A_CLIENT_STATION', 'denied'],
    ['cannot be renewed now', 'unreachable', 'StepUpError NETWORK', 'unknown'],
  ] as const)(
    'on a phone whose clock is behind: the expired token %s',
    async (_what, renewal, outcome, server) => {
      // By the phone's own clock this token has an hour left, so it is sent as it is, and only the
      // 401 shows that the service takes it for expired.
      await end(saveStation(BASE, machineToken(3600), 'secret'));
      service.on(RENEW, renewal);
      const unlocking = codeOf(unlock());
      await jest.advanceTimersByTimeAsync(0);
      // The good reply is set once the first request is already waiting. That one gets the 401 by
      // hand, and the repeat after the renewal finds the 200.
      service.on(STEP_UP, { status: 200, body: { accessToken: 't', expiresIn: 900 } });
      service.last(STEP_UP).answer({ status: 401 });
      expect(await unlocking).toBe(outcome);
      expect(getStationSnapshot().server).toBe(server);
    },
  );

  test('unlocks the station, and ends its enrolment', async () => {
    await end(saveStation(BASE, machineToken(3600), 'secret'));
    service.on(STEP_UP, { status: 200, body: { accessToken: 'technician', expiresIn: 900 } });
    // An empty password and a blank code are left out of the request, and the address is trimmed.
    await end(unlock('', ' '));
    expect(service.last(STEP_UP).body).toEqual({ email: 't@example.org' });
    expect(getTechnicianSession()?.email).toBe('t@example.org');
    expect(getApiToken()).toBe('technician');

    // After a 500 both the enrolment and the technician's session remain, which is why the next
    // attempt can go through. A 404 counts as success.
    service.on('DELETE /machines/m%2F1/client-station', { status: 500 });
    expect(await codeOf(unenrollClientStation())).toBe('StationError SERVER_ERROR');
    service.on('DELETE /machines/m%2F1/client-station', { status: 404 });
    expect(await codeOf(unenrollClientStation())).toBe('done');
    expect(service.requests.at(-1)?.bearer).toBe('technician');
    expect(getLastTechnicianEndReason()).toBe('unenrolled');
    expect(getStationSnapshot().load).toBe('absent');
    expect(await codeOf(unenrollClientStation())).toBe('StationError NOT_TECHNICIAN');
  });

  // Signing in needs a station that still exists when the answer comes; otherwise the access token
  // is dropped.
  test('whose sign-in answers after the station was left is not signed in', async () => {
    await end(saveStation(BASE, machineToken(3600), 'secret'));
    const unlocking = unlock();
    await jest.advanceTimersByTimeAsync(0);
    await end(clearStation());
    service.last(STEP_UP).answer({ status: 200, body: { accessToken: 't', expiresIn: 900 } });
    expect(await codeOf(unlocking)).toBe('StepUpError NOT_A_CLIENT_STATION');
    expect(getApiToken()).toBeNull();
  });
});

test.each([
  [' 0123-4567 89ab-cdef ', '0123456789ABCDEF'],
  ['OIL0 0000 0000 0000', '0110000000000000'],
  ['U123456789ABCDEF', null],
  ['0123456789ABCDE', null],
  [5, null],
])('the typed code %p', (typed, code) => {
  expect(normalizeEnrollmentCode(typed)).toBe(code);
});

test('a code travels as a QR payload', () => {
  const payload = buildClientStationQrPayload('0123456789abcdef');
  expect(payload).toBe('zqr://client-station/0123-4567-89AB-CDEF');
  // The scheme is matched in either case and spaces around it are ignored. Text with another
  // scheme is tried as a bare code and fails on its colon and slashes.
  for (const scanned of [payload, ` ${payload.toUpperCase()} `, CODE]) {
    expect(parseClientStationQrPayload(scanned)).toBe('0123456789ABCDEF');
  }
  expect(parseClientStationQrPayload('zqr://connect/123456789')).toBeNull();
  expect(() => buildClientStationQrPayload('')).toThrow('QR_INVALID_CLIENT_STATION_CODE');
});
