import type { RenewResult } from '#/api/ApiError';
import { setSessionRevokedHandler } from '#/api/apiClient';
import { createPeerConnection } from '#/platform/webrtc/webrtc';
import { holdClock } from '../../../tests/unit/holdClock';
import { FakeSocket, HOST } from '../../../tests/unit/startClient';
import { pass, sleepThrough, startHost } from '../../../tests/unit/startHost';
import { MultiViewerMobileHost } from '../engine/MultiViewerMobileHost';

holdClock();

const KICK = 'io server disconnect';

test('registers on every connection, before whatever waited for the line', async () => {
  const { socket, goUp, told, request, host } = await startHost();
  expect(socket.sent).toEqual([
    [
      'client:register',
      {
        clientId: HOST,
        platform: 'android',
        agent: expect.stringMatching(/^zqr-android\/\d/),
        caps: ['host.screen', 'host.input', 'host.files', 'host.clipboard'],
      },
    ],
  ]);
  await request('ana');
  socket.goDown('transport close');
  host.declineConsent('ana');
  goUp();
  expect(socket.sent.slice(1).map(([event]) => event)).toEqual([
    'client:register',
    'connection:response',
  ]);
  expect(told('onSignalingStateChange')).toEqual(['connected', 'reconnecting', 'connected']);
});

describe('the first connection', () => {
  function begin({ staticToken = false, renewal = 'fresh' as RenewResult } = {}) {
    const socket = new FakeSocket();
    const renewToken = jest.fn(async () => renewal);
    const env = {
      openSocket: () => socket,
      renewToken,
      onNetworkFound: () => () => {},
      createPeerConnection,
    };
    const host = new MultiViewerMobileHost(HOST, [], env);
    const states: string[] = [];
    host.onSignalingStateChange((state) => void states.push(state));
    const connected = host.connect('https://signalling.test', null, { staticToken });
    const refuse = () => {
      socket.active = false;
      socket.arrive('connect_error', new Error('unauthorized'));
    };
    return { host, socket, renewToken, connected, refuse, states };
  }

  test.each<[string, Parameters<typeof begin>[0], (started: ReturnType<typeof begin>) => unknown]>([
    ['the first attempt fails', {}, ({ socket }) => socket.arrive('connect_error', new Error())],
    ['the host is stopped', {}, ({ host }) => host.disconnect()],
    ['a token that cannot be renewed is refused', { staticToken: true }, ({ refuse }) => refuse()],
    [
      'a renewed token is refused too',
      {},
      async ({ refuse }) => {
        refuse();
        await pass(1000);
        refuse();
      },
    ],
    [
      'the service renews none',
      { renewal: 'revoked' },
      async ({ refuse }) => {
        refuse();
        await pass(1000);
      },
    ],
  ])('fails when %s', async (_why, options, happen) => {
    const started = begin(options);
    const failed = expect(started.connected).rejects.toThrow();
    await happen(started);
    await failed;
    started.host.disconnect();
    expect(jest.getTimerCount()).toBe(0);
  });

  test('shows another token when the server refuses one, whatever the clock says of it', async () => {
    const { socket, renewToken, connected, refuse, states } = begin();
    refuse();
    await pass(1000);
    expect([renewToken.mock.calls.length, socket.connect.mock.calls.length]).toEqual([1, 1]);
    socket.goUp();
    await connected;
    socket.arrive('client:registered', {});
    expect(states).toEqual(['connected']);
  });
});

test.each([
  ['fresh', 'reconnecting', 3],
  ['revoked', 'offline', 0],
] as const)('a lost line whose token was refused: %s', async (renewal, state, attempts) => {
  const { socket, told, renewToken } = await startHost();
  renewToken.mockResolvedValue(renewal);
  socket.goDown('transport close');
  const refuse = () => {
    socket.active = false;
    socket.arrive('connect_error', new Error('unauthorized'));
  };
  socket.connect.mockImplementation(refuse);
  refuse();
  await pass(7000);
  expect(socket.connect).toHaveBeenCalledTimes(attempts);
  expect(told('onSignalingStateChange').at(-1)).toBe(state);
});

test('pings every 15 s, and says with each that somebody is in', async () => {
  const { socket, sent, enter } = await startHost();
  await pass(15_000);
  expect([sent('ping').length, sent('host:controlled')]).toEqual([1, []]);
  await enter('ana');
  socket.sent.length = 0;
  await pass(15_000);
  expect([sent('ping').length, sent('host:controlled')]).toEqual([1, [{ active: true }]]);
});

test.each([
  ['says "registered"', { registered: true }, false, 0, []],
  ['says "not registered"', { registered: false }, false, 1, ['reconnecting']],
  ['says nothing', undefined, false, 0, []],
  ['says nothing though it was asked', undefined, true, 1, []],
])('a pong that %s', async (_what, pong, isAsked, registrations, states) => {
  const { host, socket, sent, told } = await startHost();
  sent('client:register');
  told('onSignalingStateChange');
  if (isAsked) host.onAppForeground();
  socket.arrive('pong', pong);
  socket.arrive('pong', pong);
  expect(sent('client:register')).toHaveLength(registrations);
  expect(told('onSignalingStateChange')).toEqual(states);
  expect(socket.connect).not.toHaveBeenCalled();
});

test('a server that is silent, or acknowledges another ID, gets a new socket', async () => {
  const { socket } = await startHost();
  await pass(45_000);
  expect(socket.connect).not.toHaveBeenCalled();
  await pass(15_000);
  expect(socket.connect).toHaveBeenCalledTimes(1);

  socket.connected = true;
  socket.arrive('connect');
  socket.arrive('client:registered', { clientId: '999999999' });
  await pass(15_000);
  expect(socket.connect).toHaveBeenCalledTimes(2);
});

test('an ID that another account owns is waited for on the same socket', async () => {
  const { socket, told, sent } = await startHost();
  socket.arrive('connect');
  socket.arrive('error', { code: 'host_id_owned' });
  sent('client:register');
  await pass(15_000);
  socket.arrive('pong', { registered: false });
  expect(socket.connect).not.toHaveBeenCalled();
  expect(sent('client:register')).toEqual([]);
  socket.arrive('pong', { registered: true });
  expect(told('onHostIdRefusedChange')).toEqual([true, false]);
});

test('kicks wait longer and longer, until a pong comes between them', async () => {
  const { socket, goUp, renewToken } = await startHost();
  renewToken.mockResolvedValueOnce('transient').mockRejectedValueOnce(new Error('no storage'));
  for (const seconds of [1, 2, 4, 8, 16, 30, 30, 'pong', 1]) {
    if (typeof seconds === 'string') {
      socket.arrive('pong', { registered: true });
      continue;
    }
    socket.connect.mockClear();
    socket.goDown(KICK);
    await pass(seconds * 1000 - 1);
    expect(socket.connect).not.toHaveBeenCalled();
    await pass(1);
    expect(socket.connect).toHaveBeenCalledTimes(1);
    goUp();
  }
});

test.each([
  ['a token that cannot be renewed', true],
  ['a session that was revoked', false],
])('a kick is final with %s', async (_what, staticToken) => {
  const { host, socket, told, renewToken } = await startHost({ staticToken });
  renewToken.mockResolvedValue('revoked');
  socket.goDown(KICK);
  await pass(60_000);
  host.heartbeat();
  expect(told('onSignalingStateChange').at(-1)).toBe('offline');
  expect(socket.connect).not.toHaveBeenCalled();
});

test('a renewal that answers after the stop opens nothing', async () => {
  const { host, socket, renewToken } = await startHost();
  renewToken.mockImplementation(async () => {
    host.disconnect();
    return 'fresh';
  });
  socket.goDown(KICK);
  await pass(1000);
  expect(socket.connect).not.toHaveBeenCalled();
  expect(jest.getTimerCount()).toBe(0);
});

test('a revoked session is handed to the app', async () => {
  const { socket } = await startHost();
  const purge = jest.fn();
  setSessionRevokedHandler(purge);
  socket.arrive('session:revoked');
  expect(purge).toHaveBeenCalledTimes(1);
});

describe('with frozen timers', () => {
  test("the heartbeat pings, and so does the server's own ping", async () => {
    const { host, socket, sent } = await startHost();
    sleepThrough(15_999);
    host.heartbeat();
    expect(sent('ping')).toHaveLength(0);
    sleepThrough(1);
    host.heartbeat();
    sleepThrough(25_000);
    socket.arrive('manager ping');
    expect(sent('ping')).toHaveLength(2);
  });

  test.each([
    ['a long sleep', 600_000],
    ['a clock that was set back', -600_000],
  ])('%s is not taken for a dead socket', async (_what, milliseconds) => {
    const { host, socket, sent } = await startHost();
    sleepThrough(milliseconds);
    host.heartbeat();
    expect(sent('ping')).not.toHaveLength(0);
    expect(socket.connect).not.toHaveBeenCalled();
  });

  test.each([
    ['a lost socket', 'transport close', 'closed', 15_000],
    ['one that is still opening', 'transport close', 'opening', 21_000],
    ['a kicked one', KICK, 'closed', 2000],
  ])('%s is brought back', async (_what, reason, manager, patience) => {
    const { host, socket } = await startHost();
    socket.goDown(reason);
    socket.io.engine.readyState = manager;
    sleepThrough(patience - 1);
    host.heartbeat();
    await pass();
    expect(socket.connect).not.toHaveBeenCalled();
    sleepThrough(1);
    host.heartbeat();
    host.heartbeat();
    await pass();
    expect(socket.connect).toHaveBeenCalledTimes(1);
  });
});

describe('in the background of a phone without the native heartbeat, where no timer runs', () => {
  /** As the library's, its socket is opening from each attempt until its failure has been told. */
  async function startOpeningHost() {
    const started = await startHost();
    const { socket } = started;
    socket.connect.mockImplementation(() => {
      socket.io.engine.readyState = 'opening';
    });
    const failAttempt = () => {
      socket.arrive('connect_error', new Error('websocket error'));
      socket.io.engine.readyState = 'closed';
    };
    return { ...started, failAttempt };
  }

  test.each([KICK, 'transport error'])('the line comes back after "%s"', async (reason) => {
    const { host, socket, renewToken } = await startOpeningHost();
    host.onAppBackground();
    socket.goDown(reason);
    await pass();
    expect(socket.connect).toHaveBeenCalledTimes(1);
    expect(renewToken).toHaveBeenCalledTimes(reason === KICK ? 1 : 0);
  });

  test('attempts that fail are few, and begin anew with the next network', async () => {
    const { host, socket, networkWatchers, failAttempt } = await startOpeningHost();
    socket.goDown('transport error');
    host.onAppBackground();
    for (let failure = 0; failure < 10; failure++) {
      await pass();
      failAttempt();
    }
    await pass();
    expect(socket.connect).toHaveBeenCalledTimes(3);
    for (const tell of networkWatchers) tell();
    await pass();
    expect(socket.connect).toHaveBeenCalledTimes(4);

    failAttempt();
    host.disconnect();
    await pass();
    expect([socket.connect.mock.calls.length, networkWatchers.size]).toEqual([4, 0]);
  });
});
