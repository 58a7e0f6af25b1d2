import { holdClock } from '../../../tests/unit/holdClock';
import { HOST, startClient } from '../../../tests/unit/startClient';

const MINUTE = 60_000;

holdClock();

const wait = (milliseconds: number) => jest.advanceTimersByTimeAsync(milliseconds);

/** A session that is up, with nothing yet in its records. */
async function reachHost() {
  const session = await startClient();
  await session.reach();
  session.reported();
  session.socket.sent.length = 0;
  return session;
}

async function loseHost() {
  const session = await reachHost();
  session.peer().become('disconnected');
  await wait(0);
  return session;
}

test.each([
  ['stays offline', 'host_offline', 134],
  ['never answers', null, 168],
])(
  'a computer that %s is asked seven times, then the session fails once',
  async (_how, code, seconds) => {
    const { socket, statuses, reported } = await loseHost();
    socket.onSent = (event) => {
      if (code === null || event !== 'connection:request') return;
      setTimeout(() => socket.arrive('connection:error', { code }), 50);
    };
    const lostAt = Date.now();
    await wait(30 * MINUTE);
    const failedAt = statuses.at(-1)?.at ?? 0;
    expect(Math.abs((failedAt - lostAt) / 1000 - seconds)).toBeLessThan(1);
    expect(socket.count('connection:request')).toBe(7);
    expect(reported()).toEqual([...Array(8).fill('reconnecting'), 'failed']);
  },
);

test('a host that ignores new roads is asked for a new connection, which ends the ladder', async () => {
  const session = await loseHost();
  const { socket, peers, reported } = session;
  const [old] = peers;
  expect(socket.sent).toEqual([['sdp:offer', { sdp: 'restart 2', clientId: HOST }]]);
  await wait(5999);
  expect(peers).toHaveLength(1);
  await wait(1);
  expect(old?.isClosed).toBe(true);
  expect(socket.sent.slice(1)).toMatchObject([
    ['presence:subscribe', { clientId: HOST }],
    ['connection:request', { clientId: HOST, sdp: 'offer 1' }],
  ]);
  await session.answer();
  expect(reported()).toEqual(['reconnecting', 'reconnecting', 'connected']);

  session.peer().become('failed');
  await wait(0);
  expect(socket.sent.at(-1)?.[0]).toBe('sdp:offer');
});

test('new roads are taken once the host has answered', async () => {
  const { socket, peer } = await loseHost();
  const candidate = { candidate: 'new', sdpMid: '0' };
  socket.arrive('ice:candidate', { candidate, fromId: HOST });
  await wait(0);
  expect(peer().candidates).toEqual([]);
  socket.arrive('sdp:answer', { sdp: 'restarted', fromId: HOST });
  await wait(0);
  expect(peer().candidates).toEqual(['new']);
});

test('an attempt that finds no answer takes its candidates with it', async () => {
  const session = await loseHost();
  session.socket.arrive('ice:candidate', { candidate: { candidate: 'old' }, fromId: HOST });
  await wait(6000);
  await session.answer();
  expect(session.peer().candidates).toEqual([]);
});

test('asking again after all attempts have failed begins afresh', async () => {
  const { client, socket, peers, reported } = await loseHost();
  await wait(5 * MINUTE);
  reported();
  await client.retryConnection();
  expect(peers.slice(0, -1).every(({ isClosed }) => isClosed)).toBe(true);
  socket.arrive('connection:error', { code: 'host_offline' });
  expect(reported()).toEqual(['connecting', 'failed']);
});

test.each([
  ['in front', false],
  ['in the background', true],
])(
  'a session %s outlasts a host that is away when an administrator approves',
  async (_where, away) => {
    const session = await loseHost();
    const { client, socket, peers, reported } = session;
    await wait(6000);
    socket.arrive('connection:sent', { status: 'pending_approval' });
    await wait(5 * MINUTE);
    if (away) client.suspend();
    socket.arrive('connection:approved-by-admin');
    socket.arrive('connection:error', { code: 'host_offline' });
    client.resume();
    await wait(1000);
    expect(peers).toHaveLength(3);
    await session.answer();
    expect(reported().at(-1)).toBe('connected');
  },
);

describe('after the host was told to restart', () => {
  async function restartHost() {
    const session = await reachHost();
    const { client, socket, peer } = session;
    expect(client.sendReboot(false)).toBe(true);
    const host = { isOnline: false };
    socket.onSent = (event) => {
      if (event !== 'connection:request' || host.isOnline) return;
      setTimeout(() => socket.arrive('connection:error', { code: 'host_offline' }), 50);
    };
    peer().become('disconnected');
    return { ...session, host };
  }

  test('it is asked for while it installs its updates, but not for good', async () => {
    const { socket, host, answer, reported } = await restartHost();
    await wait(25 * MINUTE);
    expect(socket.count('connection:request')).toBeLessThan(60);
    expect(new Set(reported())).toEqual(new Set(['reconnecting']));
    host.isOnline = true;
    await wait(31_000);
    await answer();
    expect(reported().at(-1)).toBe('connected');

    const other = await restartHost();
    await wait(35 * MINUTE);
    expect(other.reported().at(-1)).toBe('failed');
  });

  test('its user is asked no more often than otherwise', async () => {
    const { socket, host, reported } = await restartHost();
    await wait(10 * MINUTE);
    host.isOnline = true;
    socket.sent.length = 0;
    await wait(5 * MINUTE);
    expect(socket.count('connection:request')).toBe(2);
    expect(reported().at(-1)).toBe('failed');
  });
});

test('a late refusal of an earlier attempt costs no step', async () => {
  const { socket, peers } = await loseHost();
  await wait(5000 + 1000 + 5000);
  socket.arrive('connection:error', { code: 'host_offline' });
  await wait(1999);
  expect(peers).toHaveLength(2);
  await wait(1);
  expect(peers).toHaveLength(3);
});

test('a host that only looks offline leaves the session connected', async () => {
  const { socket, peers, reported } = await reachHost();
  // The server turns down each message to an absent host: the offer and every candidate.
  socket.onSent = (event) => {
    if (event !== 'sdp:offer') return;
    for (const delay of [50, 60, 70])
      setTimeout(() => socket.arrive('connection:error', { code: 'host_offline' }), delay);
  };
  socket.arrive('client:offline', { clientId: HOST });
  await wait(MINUTE);
  expect(socket.count('sdp:offer')).toBe(1);
  expect(reported()).toEqual(['connected']);
  expect(peers).toHaveLength(1);
});

test('a host that is gone is not taken for connected while its silence does not show yet', async () => {
  const { socket, peer, peers, reported } = await reachHost();
  socket.arrive('client:offline', { clientId: HOST });
  peer().channel('hid').close();
  await wait(6000);
  expect(reported()).toEqual(['reconnecting', 'reconnecting']);
  expect(peers).toHaveLength(2);
});

test('a host that closes its channels is asked again, whatever its connection pretends', async () => {
  const session = await reachHost();
  const { socket, peer, peers, reported } = session;
  peer().channel('hid').close();
  peer().become('connected');
  await wait(1000);
  expect(socket.count('sdp:offer')).toBe(0);
  expect(peers).toHaveLength(2);
  await session.answer();
  expect(reported()).toEqual(['reconnecting', 'reconnecting', 'connected']);
});

test('what an old connection still says after a reconnection touches nothing', async () => {
  const session = await loseHost();
  const { client, peers, reported } = session;
  const [old] = peers;
  const hidStates: boolean[] = [];
  const output = jest.fn();
  client.onHidChannelState((open) => void hidStates.push(open));
  client.onTerminalData(output);
  await wait(6000);
  await session.answer();
  session.peer().channel('hid').emit('open');
  reported();

  old?.become('failed');
  for (const channel of old?.channels.values() ?? []) channel.emit('close');
  old?.channel('term').emit('message', '{"t":"data","d":"b2xk"}');
  old?.channel('hid').emit('message', '{"type":"host:sharing-stopped"}');
  old?.channel('hid').emit('open');
  client.openTerminal(80, 24);
  expect(session.peer().channel('term').sent).toEqual([{ t: 'open', cols: 80, rows: 24 }]);
  expect(client.serviceStartup('Spooler', 'manual')).toBe(true);
  expect(output).not.toHaveBeenCalled();
  expect(hidStates).toEqual([true]);
  await wait(MINUTE);
  expect(reported()).toEqual([]);
});

test('a screen that closes as soon as it hears of the loss leaves no connection behind', async () => {
  const { client, peer, peers } = await reachHost();
  peer().channel('hid').emit('open');
  client.onHidChannelState((open) => {
    if (!open) client.disconnect();
  });
  peer().become('disconnected');
  await wait(MINUTE);
  expect(peers.every(({ isClosed }) => isClosed)).toBe(true);
  expect(jest.getTimerCount()).toBe(0);
});

test('a new instance of the host is reached at once, unless a step is under way', async () => {
  const { socket, peers, reported } = await reachHost();
  socket.arrive('host:superseded', { clientId: '999999999' });
  socket.arrive('host:superseded', { clientId: HOST });
  socket.arrive('host:superseded', { clientId: HOST });
  await wait(0);
  expect(peers).toHaveLength(2);
  expect(reported()).toEqual(['reconnecting']);
});

test('a session that gave up comes back with a new instance of the host', async () => {
  const session = await loseHost();
  await wait(5 * MINUTE);
  session.reported();
  session.socket.arrive('host:superseded', { clientId: HOST });
  // It may take its time: the whole ladder is there again. An offer of new roads would only spoil the
  // answer that somebody on site is about to give.
  await wait(5999);
  expect(session.socket.count('sdp:offer')).toBe(1);
  await session.answer();
  expect(session.reported().at(-1)).toBe('connected');
});

test('nothing follows a session that the host has ended', async () => {
  const session = await reachHost();
  const ended = jest.fn();
  session.client.onEndedByHost(ended);
  session.peer().channel('hid').emit('message', '{"type":"session_ended_by_host"}');
  expect(session.client.sendHid({ kind: 'approve_uac' })).toBe(false);
  session.peer().become('disconnected');
  session.socket.arrive('host:superseded', { clientId: HOST });
  await wait(MINUTE);
  expect(ended).toHaveBeenCalledTimes(1);
  expect(session.reported()).toEqual(['failed']);
  expect(session.peers).toHaveLength(1);

  await session.client.retryConnection();
  await session.answer();
  session.peer().become('disconnected');
  expect(session.reported()).toEqual(['connecting', 'connected', 'reconnecting']);
});

describe('while the signalling line is down', () => {
  test('an attempt waits for it and for the registration', async () => {
    const { socket, peers } = await loseHost();
    socket.goDown();
    await wait(MINUTE);
    expect(peers).toHaveLength(1);
    socket.sent.length = 0;
    socket.goUp();
    await wait(0);
    expect(peers).toHaveLength(2);
    expect(socket.sent.map(([event]) => event)).toEqual([
      'client:register',
      'presence:subscribe',
      'presence:subscribe',
      'connection:request',
    ]);
  });

  test.each([
    ['not longer than five seconds', 'client:registered', { clientId: '999999999' }, 5000],
    ['not when it is refused', 'error', { message: 'Invalid clientId' }, 0],
  ])('an attempt waits for the registration, but %s', async (_what, event, payload, waits) => {
    const { socket, peers } = await loseHost();
    socket.goDown();
    await wait(MINUTE);
    socket.connected = true;
    socket.arrive('connect');
    await wait(0);
    socket.arrive(event, payload);
    if (waits > 0) await wait(waits - 1);
    expect(peers).toHaveLength(1);
    await wait(1);
    expect(peers).toHaveLength(2);
  });

  test('an answer of the host may be lost, so the request is made again', async () => {
    const session = await startClient();
    const { client, socket, reported } = session;
    await client.requestConnection(HOST);
    socket.arrive('connection:response', { accepted: true });
    socket.goDown();
    await wait(1000);
    socket.goUp();
    await wait(0);
    expect(socket.count('connection:request')).toBe(2);
    await session.answer();
    socket.goDown();
    socket.goUp();
    await wait(MINUTE);
    expect(socket.count('connection:request')).toBe(2);
    expect(reported()).toEqual(['connecting', 'connecting', 'connected']);
  });

  test('an administrator is asked once, and the host again if it answered meanwhile', async () => {
    const session = await startClient();
    const { client, socket, peer } = session;
    const blink = async () => {
      socket.goDown();
      client.suspend();
      socket.goUp();
      client.resume();
      await wait(MINUTE);
    };
    await client.requestConnection(HOST);
    socket.arrive('connection:sent', { status: 'pending_approval', requestId: 'r1' });
    await blink();
    socket.arrive('connection:offer-refresh', { requestId: 'r1' });
    await wait(0);
    expect(socket.sent.at(-1)).toEqual([
      'connection:offer-refreshed',
      { requestId: 'r1', sdp: peer().localDescription?.sdp },
    ]);
    socket.arrive('connection:approved-by-admin', { requestId: 'r1' });
    client.suspend();
    client.resume();
    expect(socket.count('connection:request')).toBe(1);
    await blink();
    expect(socket.count('connection:request')).toBe(2);
  });

  test('the session fails once the wait is longer than a whole ladder', async () => {
    const { socket, peers, reported } = await loseHost();
    socket.goDown();
    await wait(6000 + 167_000);
    expect(reported()).toEqual(['reconnecting', 'reconnecting']);
    await wait(1000);
    expect(reported()).toEqual(['failed']);
    expect(peers).toHaveLength(1);
  });
});

describe('in the background', () => {
  test('nothing is tried, and each return begins anew, until the session has been given up', async () => {
    const { client, peers, reported } = await loseHost();
    await wait(5500);
    for (let returns = 1; returns < 12; returns += 1) {
      client.suspend();
      client.suspend();
      await wait(MINUTE);
      expect(peers).toHaveLength(returns);
      client.resume();
      await wait(0);
      expect(peers).toHaveLength(returns + 1);
    }
    await wait(5 * MINUTE);
    reported();
    client.suspend();
    client.resume();
    await wait(MINUTE);
    expect(reported()).toEqual(['failed']);
  });

  test('a host that only looked offline stays connected on return', async () => {
    const { client, socket, peers, reported } = await reachHost();
    for (let glance = 0; glance < 2; glance += 1) {
      socket.arrive('client:offline', { clientId: HOST });
      await wait(2000);
      client.suspend();
      client.resume();
    }
    expect(reported()).toEqual([]);
    expect(peers).toHaveLength(1);
  });

  test('a loss is told, and made good on return', async () => {
    const { client, socket, peer, reported } = await reachHost();
    client.suspend();
    peer().become('disconnected');
    await wait(MINUTE);
    expect([reported(), socket.count('sdp:offer')]).toEqual([['reconnecting'], 0]);
    client.resume();
    await wait(0);
    expect(socket.count('sdp:offer')).toBe(1);
  });

  test('a lost request to a new instance of the host is made again on return', async () => {
    const session = await reachHost();
    const { client, socket, reported } = session;
    socket.arrive('host:superseded', { clientId: HOST });
    await wait(1000);
    client.suspend();
    client.resume();
    await wait(1000);
    expect(socket.count('connection:request')).toBe(2);
    await session.answer();
    expect(reported().at(-1)).toBe('connected');
  });

  test.each(['host:superseded', 'client:offline'])(
    'a first request is made again on return when its host has gone (%s)',
    async (event) => {
      const { client, socket } = await startClient();
      await client.requestConnection(HOST);
      client.suspend();
      socket.arrive(event, { clientId: HOST });
      client.resume();
      await wait(0);
      expect(socket.count('connection:request')).toBe(2);
    },
  );

  test('an attempt that was about to ask stays silent', async () => {
    const { client, peers, socket } = await loseHost();
    await wait(5999);
    jest.advanceTimersByTime(1);
    client.suspend();
    await wait(MINUTE);
    expect(peers.length).toBeLessThanOrEqual(2);
    expect(socket.count('connection:request')).toBe(0);
  });

  test.each([
    ['goes on', false, []],
    ['is repeated when its answer may be lost', true, ['connecting']],
  ])('a first request that waits for the host %s', async (_what, lineWasDown, statuses) => {
    const { client, socket, reported } = await startClient();
    await client.requestConnection(HOST);
    reported();
    client.suspend();
    if (lineWasDown) {
      socket.goDown();
      socket.goUp();
    }
    client.resume();
    await wait(0);
    expect(reported()).toEqual(statuses);
  });
});

describe('whoever comes back after hours', () => {
  test.each([0, 5000])(
    'has the session again that was lost meanwhile (found out %d ms later)',
    async (showsAfterMs) => {
      const { client, socket, peer, answer, reported } = await reachHost();
      client.suspend();
      if (showsAfterMs === 0) peer().become('disconnected');
      socket.goDown();
      await wait(200 * MINUTE);
      client.resume();
      await wait(showsAfterMs);
      if (showsAfterMs > 0) peer().become('disconnected');
      socket.goUp();
      await wait(MINUTE);
      await answer();
      expect(reported().at(-1)).toBe('connected');
    },
  );

  test('finds a request that an administrator still has', async () => {
    const session = await startClient();
    const { client, socket, reported } = session;
    await client.requestConnection(HOST);
    socket.arrive('connection:sent', { status: 'pending_approval' });
    client.suspend();
    socket.goDown();
    await wait(600 * MINUTE);
    client.resume();
    socket.goUp();
    socket.arrive('connection:approved-by-admin');
    await session.answer();
    expect(reported()).toEqual(['connecting', 'connected']);
  });
});
