import '../../tests/unit/pushablePhone';
import { act, renderHook } from '@testing-library/react-native';
import { apiFetch, getApiToken, triggerSessionRevoked } from '#/api/apiClient';
import { triggerAuthCheck } from '#/push/notifications';
import { clearStation, loadStation, saveStation } from '#/station/stationStore';
import {
  getLastTechnicianEndReason,
  getTechnicianSession,
  startTechnicianSession,
} from '#/station/technicianSession';
import { setAppActive } from '../../tests/unit/appState';
import { FakeService } from '../../tests/unit/FakeService';
import { faults, stored } from '../../tests/unit/secureStorage';
import { AuthProvider, useAuth } from './AuthProvider';

jest.mock('#/platform/storage/secureStorage', () =>
  jest.requireActual('../../tests/unit/secureStorage'),
);
jest.mock('#/platform/device/appState', () => jest.requireActual('../../tests/unit/appState'));

const REFRESH = 'POST /auth/refresh';
const LINK = 'POST /auth/magic-link/verify';
const TOKEN_KEYS = ['zqr_access_token', 'zqr_refresh_token'];
const tokens = (name: string) => ({
  accessToken: `${name}-access`,
  refreshToken: `${name}-refresh`,
});
const storedTokens = () => TOKEN_KEYS.map((key) => stored.get(key));

const settle = (ms = 100) => act(() => jest.advanceTimersByTimeAsync(ms));
const comeToFront = async () => {
  setAppActive(true);
  await settle();
};

let service: FakeService;

beforeAll(() => jest.useFakeTimers());
beforeEach(async () => {
  stored.clear();
  service = new FakeService();
  service.on('POST /push/devices', { status: 200, body: { id: 'p/1' } });
  service.on('DELETE /push/devices/p%2F1', { status: 204 });
  service.on('POST /auth/logout', { status: 204 });
  await clearStation();
});
// What still waits for the key store would hold up the next test.
afterEach(() => settle());

async function mount(failingReads = 0) {
  await loadStation();
  faults.reads = failingReads;
  const { result } = await renderHook(useAuth, { wrapper: AuthProvider });
  await settle();
  return () => result.current;
}

/** Runs an action to its end while the clock goes on; gives its failure, if it fails. */
async function run(action: () => Promise<unknown>): Promise<unknown> {
  let failure: unknown;
  await act(async () => {
    const ended = action().catch((error) => {
      failure = error;
    });
    await jest.advanceTimersByTimeAsync(100);
    await ended;
  });
  return failure;
}

async function signIn(auth: Awaited<ReturnType<typeof mount>>, name: string) {
  service.on('POST /auth/login', { status: 200, body: tokens(name) });
  await run(() => auth().login(`${name}@example.org`, 'secret'));
}

test('a stored session is restored and reachable by push again', async () => {
  stored.set('zqr_refresh_token', 'kept');
  const auth = await mount();
  expect(auth()).toMatchObject({ isLoading: true, accessToken: null });
  expect(service.last(REFRESH).body).toEqual({ refreshToken: 'kept' });
  service.last(REFRESH).answer({ status: 200, body: tokens('a') });
  await settle();
  expect(auth()).toMatchObject({ isLoading: false, accessToken: 'a-access', keepLoggedIn: true });
  expect(storedTokens()).toEqual(['a-access', 'a-refresh']);
  expect(service.last('POST /push/devices')).toMatchObject({
    bearer: 'a-access',
    body: { token: 'push-token', platform: 'android' },
  });
});

test('without "keep me signed in" the next start is signed out', async () => {
  const auth = await mount();
  await signIn(auth, 'a');
  await act(async () => auth().setKeepLoggedIn(false));
  await settle();
  expect(auth().accessToken).toBe('a-access');
  expect(stored.has('zqr_refresh_token')).toBe(false);
  stored.set('zqr_refresh_token', 'left over');
  const restarted = await mount();
  expect(restarted()).toMatchObject({ isLoading: false, accessToken: null, keepLoggedIn: false });
  expect(storedTokens()).toEqual([undefined, undefined]);
  expect(stored.has('zqr_account_email')).toBe(false);
});

test.each([401, 403])('a stored session that is refused with %d is forgotten', async (status) => {
  stored.set('zqr_refresh_token', 'dead');
  service.on(REFRESH, { status });
  const auth = await mount();
  expect(auth()).toMatchObject({ isLoading: false, accessToken: null });
  expect(storedTokens()).toEqual([undefined, undefined]);
});

test.each(['unreachable', { status: 503 }, { status: 200, body: {} }] as const)(
  'a start answered with %j keeps the session until the service can be reached',
  async (answer) => {
    stored.set('zqr_refresh_token', 'kept');
    service.on(REFRESH, answer);
    const auth = await mount();
    expect(auth()).toMatchObject({ isLoading: false, accessToken: null, awaitsLine: true });
    expect(stored.get('zqr_refresh_token')).toBe('kept');
    service.on(REFRESH, { status: 200, body: tokens('a') });
    await settle(15_000);
    expect(auth()).toMatchObject({ accessToken: 'a-access', awaitsLine: false });
    expect(service.calls).toContain('POST /push/devices');
  },
);

test('a network that never answers holds up neither the start nor later refreshes', async () => {
  stored.set('zqr_refresh_token', 'kept');
  const auth = await mount();
  await settle(10_000);
  expect(auth().isLoading).toBe(false);
  await settle(125_000);
  expect(service.requests[0]?.signal?.aborted).toBe(true);
  service.last(REFRESH).answer({ status: 200, body: tokens('a') });
  await settle();
  expect(auth().accessToken).toBe('a-access');
});

test('a refresh that is answered after its callers have gone still gives the next tokens', async () => {
  const auth = await mount();
  await signIn(auth, 'a');
  const refreshed = auth().refreshSession();
  await settle(31_000);
  expect(await refreshed).toBe(false);
  await comeToFront();
  expect(service.calls.filter((one) => one === REFRESH)).toHaveLength(1);
  service.last(REFRESH).answer({ status: 200, body: tokens('b') });
  await settle();
  expect(storedTokens()).toEqual(['b-access', 'b-refresh']);
});

test.each([
  ['password', 'POST /auth/login'],
  ['link', LINK],
])('a session that waits to be restored stays away once a %s is tried', async (way, call) => {
  stored.set('zqr_refresh_token', 'kept');
  const auth = await mount();
  await settle(10_000);
  const [entered] = await act(async () => [
    way === 'link' ? auth().loginWithMagicLink('l') : auth().login('b@b.org', 's'),
  ]);
  await settle();
  service.last(REFRESH).answer({ status: 200, body: tokens('a') });
  service.on(REFRESH, { status: 200, body: tokens('a') });
  await settle(20_000);
  expect(auth().accessToken).toBeNull();
  service.last(call).answer({ status: 200, body: tokens('b') });
  await run(() => entered);
  expect(auth().accessToken).toBe('b-access');
  expect(service.last('POST /push/devices').bearer).toBe('b-access');
});

test.each([{ status: 401 }, 'unreachable'] as const)(
  'a link answered with %j gives the session back that waits to be restored',
  async (answer) => {
    stored.set('zqr_refresh_token', 'kept');
    const auth = await mount();
    await settle(10_000);
    const entered = auth().loginWithMagicLink(`stale ${JSON.stringify(answer)}`);
    await settle();
    service.last(REFRESH).answer({ status: 200, body: tokens('a') });
    await settle();
    expect(auth().accessToken).toBeNull();
    service.last(LINK).answer(answer);
    await run(() => entered);
    expect(auth().accessToken).toBe('a-access');
  },
);

test('a password that reaches nobody leaves the session waiting that is to be restored', async () => {
  stored.set('zqr_refresh_token', 'kept');
  service.on(REFRESH, 'unreachable');
  const auth = await mount();
  service.on('POST /auth/login', 'unreachable');
  expect(await run(() => auth().login('a@example.org', 'secret'))).toBeInstanceOf(TypeError);
  service.on(REFRESH, { status: 200, body: tokens('a') });
  await settle(15_000);
  expect(auth().accessToken).toBe('a-access');
});

test('a line that comes back lets nobody into the session of another, who still has it', async () => {
  const tryOffline = async (email: string) => {
    service.on(REFRESH, 'unreachable');
    await run(() => auth().login(email, 'secret'));
    service.on(REFRESH, { status: 200, body: tokens('a') });
    await comeToFront();
    await settle(30_000);
    return auth().accessToken;
  };
  stored.set('zqr_refresh_token', 'kept');
  stored.set('zqr_account_email', 'a@example.org');
  service.on(REFRESH, 'unreachable');
  service.on('POST /auth/login', 'unreachable');
  const auth = await mount();
  expect(await tryOffline('b@example.org')).toBeNull();
  expect(stored.get('zqr_refresh_token')).toBe('kept');
  expect(await tryOffline('a@example.org')).toBe('a-access');
});

test('whose session is stored is known as far as they have typed it', async () => {
  const auth = await mount();
  const known = () => stored.get('zqr_account_email');
  await signIn(auth, 'a');
  expect(known()).toBe('a@example.org');
  await run(() => auth().logout());

  service.on('POST /auth/register', { status: 200, body: tokens('b') });
  await run(() => auth().register('b@example.org', 'secret'));
  expect(known()).toBe('b@example.org');
  await run(() => auth().logout());

  const challenge = { requires2fa: true, challengeToken: 'c', methods: ['totp'] };
  service.on('POST /auth/login', { status: 200, body: challenge });
  service.on('POST /auth/2fa/verify', { status: 200, body: tokens('c') });
  await run(() => auth().login('c@example.org', 'secret'));
  await run(() => auth().verify2fa('c', '123456'));
  expect(known()).toBe('c@example.org');
  await run(() => auth().logout());

  service.on(LINK, { status: 200, body: challenge });
  await run(() => auth().loginWithMagicLink('to a code'));
  await run(() => auth().verify2fa('c', '123456'));
  expect([auth().accessToken, known()]).toEqual(['c-access', undefined]);
});

test('a link whose answer was lost can be used again, a judged one can not', async () => {
  const auth = await mount();
  const use = () => auth().loginWithMagicLink('l');
  service.on(LINK, 'unreachable');
  expect(await run(use)).toBeInstanceOf(TypeError);
  service.on(LINK, { status: 200, body: tokens('a') });
  // As when Android reports the link that opened the app twice.
  await run(() => Promise.all([use(), use()]));
  expect(auth().accessToken).toBe('a-access');
  await run(() => auth().logout());
  expect(await run(use)).toMatchObject({ status: 401 });
  expect(service.calls.filter((one) => one === LINK)).toHaveLength(2);
});

test('a link that led to a second factor is judged once the code is right', async () => {
  const auth = await mount();
  const use = () => auth().loginWithMagicLink('with a code');
  service.on(LINK, {
    status: 200,
    body: { requires2fa: true, challengeToken: 'c', methods: ['totp'] },
  });
  await run(use);
  expect(await run(use)).toBeUndefined();
  service.on('POST /auth/2fa/verify', { status: 200, body: tokens('a') });
  await run(() => auth().verify2fa('c', '123456'));
  await run(() => auth().logout());
  expect(await run(use)).toMatchObject({ status: 401 });
  expect(service.calls.filter((one) => one === LINK)).toHaveLength(2);
});

test('a key store that fails at the start is read again', async () => {
  stored.set('zqr_refresh_token', 'kept');
  service.on(REFRESH, { status: 200, body: tokens('a') });
  const auth = await mount(2);
  expect(auth()).toMatchObject({ isLoading: false, accessToken: null });
  await settle(15_000);
  expect(auth().accessToken).toBe('a-access');
});

test('a client station is one again once its key store can be read', async () => {
  await jest.isolateModulesAsync(async () => {
    const storage = jest.requireMock<typeof import('../../tests/unit/secureStorage')>(
      '#/platform/storage/secureStorage',
    );
    const { isClientStationMode } = await import('#/station/stationStore');
    const { AccountSession } = await import('./AccountSession');
    storage.stored.set('zqr_cs_identity', '{"machineId":"m","clientId":"123456789"}');
    storage.faults.reads = 9;
    const session = new AccountSession();
    await session.start();
    expect(isClientStationMode()).toBe(false);
    await session.refreshSession();
    await session.refreshSession();
    expect(isClientStationMode()).toBe(true);
  });
});

test('whoever is thrown out is told, but not whoever signs out', async () => {
  const auth = await mount();
  await signIn(auth, 'a');
  service.on(REFRESH, { status: 401 });
  await comeToFront();
  expect(auth()).toMatchObject({ accessToken: null, wasThrownOut: true });

  await signIn(auth, 'b');
  const everywhere = auth().logoutAll();
  await settle();
  await act(async () => triggerSessionRevoked());
  service.last('POST /auth/logout-all').answer({ status: 204 });
  await run(() => everywhere);
  // Every line to the service brings the same word.
  await act(async () => triggerSessionRevoked());
  expect(auth()).toMatchObject({ accessToken: null, wasThrownOut: false });

  await signIn(auth, 'c');
  await run(() => auth().logout('service'));
  await act(async () => triggerSessionRevoked());
  expect(auth()).toMatchObject({ accessToken: null, wasThrownOut: true });
});

test('an expired link that arrives during a sign-in does not spoil it', async () => {
  const auth = await mount();
  const entered = auth().login('a@example.org', 'secret');
  service.on(LINK, { status: 401 });
  expect(await run(() => auth().loginWithMagicLink('old'))).toMatchObject({ status: 401 });
  service.last('POST /auth/login').answer({ status: 200, body: tokens('a') });
  await run(() => entered);
  expect(auth().accessToken).toBe('a-access');
});

test('a second-factor challenge signs nobody in before its code is right', async () => {
  const auth = await mount();
  const challenge = { requires2fa: true, challengeToken: 'c', methods: ['sms', 'webauthn'] };
  service.on('POST /auth/login', { status: 200, body: challenge });
  await act(async () => {
    expect(await auth().login('a@example.org', 'secret')).toEqual({
      ...challenge,
      methods: ['webauthn'],
    });
  });
  await settle();
  expect(auth().accessToken).toBeNull();
  expect(service.calls).toEqual(['POST /auth/login']);
  service.on('POST /auth/2fa/verify', { status: 200, body: tokens('a') });
  await run(() => auth().verify2fa('c', '123456'));
  expect(auth().accessToken).toBe('a-access');
  expect(service.calls).toContain('POST /push/devices');
});

test('of two sign-ins the one tried last counts, whichever is answered first', async () => {
  const auth = await mount();
  const slow = auth().login('a@example.org', 'secret');
  slow.catch(() => undefined);
  await settle();
  const late = service.last('POST /auth/login');
  await signIn(auth, 'b');
  late.answer({ status: 200, body: tokens('a') });
  await settle();
  await expect(slow).rejects.toThrow('SUPERSEDED');
  expect(auth().accessToken).toBe('b-access');
  expect(storedTokens()).toEqual(['b-access', 'b-refresh']);
});

test('the timer, a return to the app, an auth check and a 401 share one refresh', async () => {
  const auth = await mount();
  await signIn(auth, 'a');
  await settle(720_000 - 100);
  const log = jest.spyOn(console, 'log').mockReturnValue();
  const call = apiFetch('/machines');
  service.last('GET /machines').answer({ status: 401 });
  triggerAuthCheck();
  await comeToFront();
  expect(service.calls.filter((one) => one === REFRESH)).toHaveLength(1);
  service.on('GET /machines', { status: 200, body: ['list'] });
  service.last(REFRESH).answer({ status: 200, body: tokens('b') });
  await settle();
  expect(await call).toEqual(['list']);
  expect(service.last('GET /machines').bearer).toBe('b-access');
  expect(log.mock.calls.flat().join()).not.toMatch(/access|refresh-|-refresh/);
  log.mockRestore();
});

test('signing out tells the service and forgets everything here', async () => {
  const auth = await mount();
  await signIn(auth, 'a');
  await run(() => auth().logout());
  expect(service.calls.slice(-2)).toEqual(['DELETE /push/devices/p%2F1', 'POST /auth/logout']);
  expect(auth().accessToken).toBeNull();
  expect(getApiToken()).toBeNull();
  expect([...stored.keys()]).toEqual([]);
  service.requests.length = 0;
  await run(() => auth().logout());
  await comeToFront();
  expect(service.calls).toEqual([]);
});

test('a refresh still under way at sign-out signs nobody in again', async () => {
  const auth = await mount();
  await signIn(auth, 'a');
  await comeToFront();
  const late = service.last(REFRESH);
  await run(() => auth().logout());
  late.answer({ status: 200, body: tokens('late') });
  await settle();
  expect(auth().accessToken).toBeNull();
  expect(getApiToken()).toBeNull();
  expect(storedTokens()).toEqual([undefined, undefined]);
});

test('a refresh refused late does not sign the next user out, nor keep theirs waiting', async () => {
  const auth = await mount();
  await signIn(auth, 'a');
  await comeToFront();
  const late = service.last(REFRESH);
  await run(() => auth().logout());
  await signIn(auth, 'b');
  await comeToFront();
  expect(service.last(REFRESH).body).toEqual({ refreshToken: 'b-refresh' });
  late.answer({ status: 401 });
  await settle();
  expect(auth().accessToken).toBe('b-access');
  expect(storedTokens()).toEqual(['b-access', 'b-refresh']);
});

test('tokens still being written at sign-out do not survive it', async () => {
  const auth = await mount();
  service.on('POST /auth/login', { status: 200, body: tokens('a') });
  await act(async () => {
    await auth().login('a@example.org', 'secret');
    triggerSessionRevoked();
  });
  await settle();
  expect(auth().accessToken).toBeNull();
  expect(storedTokens()).toEqual([undefined, undefined]);
});

test('a sign-out does not wait for ever, is told although push hangs, and ends only its own session', async () => {
  const auth = await mount();
  await signIn(auth, 'a');
  service = new FakeService();
  await act(async () => {
    const both = [auth().logout(), auth().logout()];
    await jest.advanceTimersByTimeAsync(10_100);
    await Promise.all(both);
  });
  expect(auth().accessToken).toBeNull();
  await signIn(auth, 'b');
  for (const request of service.requests) request.answer({ status: 204 });
  await settle();
  expect(auth().accessToken).toBe('b-access');
  const signOuts = service.requests.filter(({ call }) => call === 'POST /auth/logout');
  expect(signOuts.map(({ bearer }) => bearer)).toEqual(['a-access']);
});

test('signing out everywhere fails when the login has ended already', async () => {
  const auth = await mount();
  await signIn(auth, 'a');
  service.on('DELETE /push/devices/p%2F1', { status: 401 });
  service.on(REFRESH, { status: 401 });
  expect(await run(() => auth().logoutAll())).toBeDefined();
  expect(auth().accessToken).toBeNull();
});

test('signing out everywhere keeps the user signed in when it fails', async () => {
  const auth = await mount();
  await signIn(auth, 'a');
  service.on('POST /auth/logout-all', 'unreachable');
  expect(await run(() => auth().logoutAll())).toBeInstanceOf(TypeError);
  expect(auth().accessToken).toBe('a-access');
  service.on('POST /auth/logout-all', { status: 204 });
  await run(() => auth().logoutAll());
  expect(auth().accessToken).toBeNull();
});

test('on a client station no account is signed in, and the technician is who is', async () => {
  stored.set('zqr_refresh_token', 'kept');
  const auth = await mount();
  await run(() => saveStation({ machineId: 'm', clientId: '123456789' }, 'token', 'secret'));
  service.last(REFRESH).answer({ status: 200, body: tokens('a') });
  await settle();
  await comeToFront();
  expect(auth().accessToken).toBeNull();
  expect(storedTokens()).toEqual([undefined, undefined]);
  service.requests.length = 0;

  await act(async () => startTechnicianSession('technician', 900, 't@example.org'));
  expect(auth().accessToken).toBe('technician');
  await run(() => auth().logout());
  expect(auth().accessToken).toBeNull();
  expect(getLastTechnicianEndReason()).toBe('ended');

  await act(async () => startTechnicianSession('technician', 900, 't@example.org'));
  await run(() => auth().logout('service'));
  expect(getLastTechnicianEndReason()).toBe('expired');

  await act(async () => startTechnicianSession('technician', 900, 't@example.org'));
  await act(async () => triggerSessionRevoked());
  expect(getTechnicianSession()).toBeNull();
  expect(getLastTechnicianEndReason()).toBe('revoked');
  expect(auth().wasThrownOut).toBe(false);

  stored.set('zqr_refresh_token', 'left over');
  expect((await mount())()).toMatchObject({ isLoading: false, accessToken: null });
  expect(storedTokens()).toEqual([undefined, undefined]);
  expect(service.calls).toEqual([]);
});
