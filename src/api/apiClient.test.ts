import { FakeService, jwt } from '../../tests/unit/FakeService';
import { ApiError, endsSession, errorForLog } from './ApiError';
import {
  apiCheck,
  apiFetch,
  doitPurgerLaSession,
  getApiToken,
  getFreshApiToken,
  renewApiToken,
  setApiToken,
  setRefreshHandler,
} from './apiClient';
import { fetchInTime } from './fetchInTime';
import { setSecondFactorRequiredHandler } from './secondFactorSignal';
import { creerVolUnique } from './singleFlight';
import { jwtExpSeconds, jwtPayload } from './tokenPayload';

const settle = () => jest.advanceTimersByTimeAsync(0);
const failure = (call: Promise<unknown>) =>
  call.then(
    () => undefined,
    (error) => error,
  );

const expiringIn = (seconds: number) => jwt({ exp: Math.floor(Date.now() / 1000) + seconds });

let service: FakeService;

beforeEach(() => {
  jest.useFakeTimers();
  service = new FakeService();
  setRefreshHandler(null);
  setApiToken(null);
});

function renewsTo(next: string | null, refused?: 'refused') {
  const handler = jest.fn(async () => {
    if (next || refused) setApiToken(next);
    return next;
  });
  setRefreshHandler(handler);
  return handler;
}

test.each([
  [200, '{"a":1}', { a: 1 }],
  [200, '{}', {}],
  [200, ' \n', undefined],
  [204, '', undefined],
])('a success with status %d and body "%s"', async (status, body, expected) => {
  service.on('GET /x', { status, body });
  expect(await apiFetch('/x')).toEqual(expected);
});

test.each([
  [503, 'Down for repairs', { message: 'Down for repairs', detail: undefined }],
  [502, '', { message: 'HTTP 502' }],
  [500, '{"code":"C","error":"why"}', { code: undefined, detail: 'why' }],
  [
    400,
    '{"message":["email is wrong","name is short"]}',
    { detail: 'email is wrong, name is short' },
  ],
  [
    403,
    '{"code":"C","attemptsRemaining":0,"retryAfterMinutes":"5","message":3,"detail":"d"}',
    { code: 'C', attemptsRemaining: 0, retryAfterMinutes: undefined, detail: 'd' },
  ],
])('a failure with status %d and body "%s"', async (status, body, expected) => {
  service.on('GET /x', { status, body });
  expect(await failure(apiFetch('/x'))).toMatchObject({ name: 'ApiError', status, ...expected });
});

test.each([
  ['a call', () => apiFetch('/x')],
  ['a call without the account', () => fetchInTime('https://a.example')],
])('%s leaves neither its reply nor cookies on the phone', async (_what, ask) => {
  const sent = jest.fn(async () => new Response('{}'));
  global.fetch = sent;
  await ask();
  const [, options] = sent.mock.calls[0] as unknown as [string, RequestInit];
  expect(options.credentials).toBe('omit');
  expect(new Headers(options.headers).get('Cache-Control')).toBe('no-store');
});

test.each([
  ['a call', 'GET /x', 120_000, () => apiFetch('/x')],
  ['a typed code', 'POST /x', 30_000, () => apiCheck('/x', {})],
])('%s that is never answered is given up', async (_what, sent, limitMs, ask) => {
  setApiToken(expiringIn(3600));
  const unanswered = failure(ask());
  await jest.advanceTimersByTimeAsync(limitMs);
  expect(await unanswered).not.toBeInstanceOf(ApiError);
  expect(service.last(sent).signal?.aborted).toBe(true);
});

test('two calls that find the token expired share one refresh and are each repeated once', async () => {
  setApiToken('old');
  const renew = renewsTo('new');
  const calls = [apiFetch('/a'), apiFetch('/b')];
  service.last('GET /a').answer({ status: 401 });
  service.last('GET /b').answer({ status: 401 });
  await settle();
  expect(renew).toHaveBeenCalledTimes(1);
  service.last('GET /a').answer({ status: 200, body: 1 });
  service.last('GET /b').answer({ status: 200, body: 2 });
  expect(await Promise.all(calls)).toEqual([1, 2]);
  expect(service.requests.map(({ bearer }) => bearer)).toEqual(['old', 'old', 'new', 'new']);
});

test.each([
  ['the refresh failed for a passing reason', () => renewsTo(null), false],
  ['the repeated call was refused too', () => renewsTo('new'), true],
  ['the refresh was refused', () => renewsTo(null, 'refused'), true],
  ["a technician's token can't be renewed", () => setApiToken('t', { renewable: false }), true],
])('a 401 after which %s', async (_name, arrange, over) => {
  setApiToken('old');
  arrange();
  service.on('GET /machines', { status: 401 });
  expect(endsSession(await failure(apiFetch('/machines')))).toBe(over);
});

test('other failures end no session, and wrong credentials are no expired token', async () => {
  setApiToken('old');
  const renew = renewsTo('new');
  service.on('POST /auth/2fa/verify', { status: 401, body: { attemptsRemaining: 2 } });
  const refused = await failure(apiFetch('/auth/2fa/verify', { method: 'POST' }));
  expect(refused).toMatchObject({ status: 401, attemptsRemaining: 2 });
  expect(renew).not.toHaveBeenCalled();
  for (const error of [refused, new ApiError(403, ''), new TypeError()]) {
    expect(endsSession(error)).toBe(false);
  }
});

test("a late 401 of an earlier session neither renews, repeats nor ends the next one's", async () => {
  setApiToken('first');
  const renew = renewsTo('renewed');
  const late = failure(apiFetch('/machines/1', { method: 'DELETE' }));
  setApiToken(null);
  setApiToken('second');
  service.last('DELETE /machines/1').answer({ status: 401 });
  expect(endsSession(await late)).toBe(false);
  expect(renew).not.toHaveBeenCalled();
  expect(service.requests).toHaveLength(1);
  expect(getApiToken()).toBe('second');
});

test('the second-factor warning goes with the session that it was meant for', async () => {
  const banner = jest.fn();
  setApiToken('first');
  setSecondFactorRequiredHandler(banner);
  const refusal = { status: 403, body: { code: 'SECOND_FACTOR_REQUIRED' } };
  const [shown, late] = [failure(apiFetch('/a')), failure(apiFetch('/b'))];
  service.last('GET /a').answer(refusal);
  await shown;
  expect(banner).toHaveBeenLastCalledWith(true);
  setApiToken(null);
  expect(banner).toHaveBeenLastCalledWith(false);
  service.last('GET /b').answer(refusal);
  expect(await late).toMatchObject({ status: 403 });
  expect(banner).toHaveBeenLastCalledWith(false);
  setSecondFactorRequiredHandler(null);
});

test.each([
  ['valid for long', 121, 0],
  ['about to expire', 120, 1],
  ['unreadable', null, 1],
])('a fresh token from one that is %s', async (_name, seconds, renewals) => {
  setApiToken(seconds === null ? 'opaque' : expiringIn(seconds));
  const renew = renewsTo('new');
  const held = getApiToken();
  expect(await getFreshApiToken()).toBe(renewals ? 'new' : held);
  expect(renew).toHaveBeenCalledTimes(renewals);
});

test('a clock that is ahead has a token renewed once, not at every call', async () => {
  setApiToken(expiringIn(-7200));
  const renewed = jwt({ exp: 1 }, 'new');
  const renew = renewsTo(renewed);
  expect([await getFreshApiToken(), await getFreshApiToken()]).toEqual([renewed, renewed]);
  expect(renew).toHaveBeenCalledTimes(1);
});

test("whoever asked before a sign-out is not given the next user's token", async () => {
  setApiToken(expiringIn(-5));
  setRefreshHandler(async () => {
    setApiToken(null);
    setApiToken("another's");
    return null;
  });
  expect(await getFreshApiToken()).toBeNull();
});

test('a renewal tells whether a token still stands', async () => {
  expect(await renewApiToken()).toBe('revoked');
  setApiToken('held');
  setRefreshHandler(() => Promise.reject(new Error('no network')));
  expect(await renewApiToken()).toBe('transient');
  renewsTo('new');
  expect(await renewApiToken()).toBe('fresh');
});

describe('checking a code', () => {
  const check = () => apiCheck('/check', { code: 'AB39KF' });

  test('needs someone who is signed in', async () => {
    await expect(check()).rejects.toThrow('NOT_AUTHENTICATED');
    expect(service.requests).toEqual([]);
  });

  test('a refusal means a wrong code when the token is taken for other things', async () => {
    setApiToken(expiringIn(3600));
    service.on('POST /check', { status: 401 });
    service.on('GET /auth/me', { status: 200 });
    expect(await check()).toBeNull();
    expect(service.calls).toEqual(['POST /check', 'GET /auth/me']);
  });

  test.each([
    ['is sent again with its successor', 'new', 200],
    ['says nothing of the code when it has none', null, 'HTTP 401'],
  ])('a token that ended by another clock %s', async (_what, next, outcome) => {
    setApiToken(expiringIn(3600));
    renewsTo(next);
    const checked = check().then(
      (reply) => reply?.status,
      ({ message }) => message,
    );
    await settle();
    service.on('POST /check', { status: 200 });
    service.last('POST /check').answer({ status: 401 });
    await settle();
    service.on('GET /auth/me', { status: next ? 200 : 401 });
    service.last('GET /auth/me').answer({ status: 401 });
    expect(await checked).toBe(outcome);
  });
});

test('one run serves everyone who asks while it lasts, and is logged', async () => {
  const log = jest.fn();
  const share = creerVolUnique<number>(log);
  const task = jest.fn(async () => 7);
  expect(await Promise.all([share(task), share(task), share(task)])).toEqual([7, 7, 7]);
  expect(task).toHaveBeenCalledTimes(1);
  expect(log.mock.calls).toEqual([
    ['refresh : 3 demandes simultanées regroupées en un seul appel'],
  ]);
  await expect(
    share(() => {
      throw new Error('at once');
    }),
  ).rejects.toThrow('at once');
  await share(task);
  expect(log).toHaveBeenCalledTimes(1);
});

test.each([
  [{ status: 401 }, true],
  [new ApiError(403, ''), true],
  [{ status: '401' }, false],
  [new ApiError(429, ''), false],
  [null, false],
  ['401', false],
])('whether %p ends the account session', (error, ends) => {
  expect(doitPurgerLaSession(error)).toBe(ends);
});

test('reads the claims of a token', () => {
  expect(jwtPayload(jwt([1]))).toEqual([1]);
  expect(jwtExpSeconds(jwt([1]))).toBeNull();
  expect(jwtExpSeconds(`${jwt({ exp: 1.5 }).slice(0, -2)}==.s`)).toBe(1.5);
  expect(jwtExpSeconds(jwt({ exp: '5' }))).toBeNull();
  for (const broken of ['', 'opaque', 'h..s', 'h.eyJh+/.s', jwt(5), jwt(null)]) {
    expect(jwtPayload(broken)).toBeNull();
  }
});

test('a log never quotes a reply', () => {
  const parseError = (() => {
    try {
      JSON.parse('{"accessToken": secret');
    } catch (error) {
      return error;
    }
  })();
  expect(errorForLog(new ApiError(500, 'secret'))).toBe('HTTP 500');
  expect(errorForLog(parseError)).not.toContain('secret');
});
