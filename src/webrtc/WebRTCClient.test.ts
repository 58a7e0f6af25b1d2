/*
 * Drives a WebRTCClient against a fake socket and fake peer connections, and checks what it sends,
 * which statuses it reports and which callbacks it calls. startClient hands out a registered
 * client with its fakes. A test then plays the server with socket.arrive, the host with messages
 * on the channels and the network with peer().become, and moves the clock by hand with wait.
 * reported() yields the statuses since its last call, so calling it also clears what came before.
 * Several tests end by counting timers, which catches a client that leaves one running.
 */
import { setSessionRevokedHandler } from '#/api/apiClient';
import { hasRelay } from '#/api/iceServers';
import { bytesOf } from '#/common/binary';
import { holdClock } from '../../tests/unit/holdClock';
import { FakeSocket, HOST, startClient, VIEWER } from '../../tests/unit/startClient';
import { WebRTCClient } from './WebRTCClient';

holdClock();

/**
 * The async form also lets promises settle between timers, so wait() without a number finishes
 * pending steps while the clock stands still.
 */
const wait = (milliseconds = 0) => jest.advanceTimersByTimeAsync(milliseconds);

test('a session begins with who asks, whom it watches and what it offers', async () => {
  const { client, socket, peer, reported } = await startClient();
  await client.requestConnection(HOST, 'secret', 'guest', true);
  // The exact list fixes the order too: registration, then the subscription to the host's
  // presence, then the request. In the request hostId carries the viewer's own id and clientId
  // that of the watched side.
  expect(socket.sent).toEqual([
    ['client:register', { clientId: VIEWER, platform: 'android' }],
    ['presence:subscribe', { clientId: HOST }],
    [
      'connection:request',
      {
        hostId: VIEWER,
        clientId: HOST,
        mode: 'control',
        sdp: 'offer 1',
        offerRefresh: true,
        toolsOnly: true,
        guestToken: 'secret',
      },
    ],
  ]);
  // No transceiver receives sound: the host's audio comes as packets on the 'audio' data channel,
  // and the audio transceiver only sends.
  expect(peer().transceivers).toEqual(['video recvonly', 'audio sendonly']);
  expect([...peer().channels.keys()]).toEqual([
    'hid',
    'audio',
    'video',
    'file',
    'term',
    'procs',
    'clip',
    'annot',
  ]);
  expect(reported()).toEqual(['connecting']);

  // Without the guest mode the same secret travels as unattendedToken instead of guestToken.
  await client.requestConnection(HOST, 'secret');
  expect(socket.sent.at(-1)?.[1]).toMatchObject({ unattendedToken: 'secret' });
});

test('a host is heard under any name, and its early candidates wait for its answer', async () => {
  const { client, socket, peer } = await startClient();
  const candidate = (name: string, fromId?: string) =>
    socket.arrive('ice:candidate', { candidate: { candidate: name, sdpMid: '0' }, fromId });
  // A peer connection can't take a remote candidate before it has a remote description, so the
  // first two have to be kept back and handed over, in order, once the answer is set.
  await client.requestConnection(HOST);
  candidate('early', HOST);
  candidate('unnamed');
  await wait();
  expect(peer().candidates).toEqual([]);
  socket.arrive('sdp:answer', { sdp: 'answer', fromId: 'socket-of-the-host' });
  await wait();
  candidate('late', 'sign-in-screen');
  // The first answer stands. A second one, even under the host's proper id, must not replace the
  // description in use.
  socket.arrive('sdp:answer', { sdp: 'second', fromId: HOST });
  await wait();
  expect(peer().remoteDescription?.sdp).toBe('answer');
  expect(peer().candidates).toEqual(['early', 'unnamed', 'late']);
});

test('own candidates follow the offer', async () => {
  const { client, socket, peer } = await startClient();
  const asking = client.requestConnection(HOST);
  const candidate = { candidate: 'mine', sdpMid: '0' };
  // Emitted while the offer is still being made, so the candidate has to wait until the request
  // has left. The event without a candidate marks the end of gathering and sends nothing.
  peer().emit('icecandidate', { candidate: { toJSON: () => candidate } });
  peer().emit('icecandidate');
  await asking;
  expect(socket.sent.slice(-2)).toMatchObject([
    ['connection:request', {}],
    ['ice:candidate', { candidate, targetId: HOST }],
  ]);
});

test('nothing of an ended connection reaches the next one', async () => {
  const { client, socket, peer } = await startClient();
  const candidate = { candidate: 'old', sdpMid: '0' };
  const asking = client.requestConnection(HOST);
  // The first attempt breaks off halfway, as it would on a connection closed under it. Its promise
  // must still resolve, and the candidate it had gathered must not go out with the retry.
  jest.spyOn(peer(), 'setLocalDescription').mockRejectedValue(new Error('closed'));
  peer().emit('icecandidate', { candidate: { toJSON: () => candidate } });
  await client.retryConnection();
  await asking;
  expect(socket.count('ice:candidate')).toBe(0);

  // This candidate comes between two sessions. If it were kept like an early one, the next
  // connection would be given it along with its answer.
  socket.arrive('session:ended');
  socket.arrive('ice:candidate', { candidate });
  await client.requestConnection(HOST);
  socket.arrive('sdp:answer', { sdp: 'answer', fromId: HOST });
  await wait();
  expect(peer().candidates).toEqual([]);
});

test('what is sent while the line is down follows the registration', async () => {
  const { client, socket } = await startClient();
  socket.goDown();
  socket.sent.length = 0;
  // Two attempts are made while the line is down, but only one request goes out once it is up: the
  // later attempt takes the place of the earlier, and registration goes ahead of both.
  await client.requestConnection(HOST);
  await client.retryConnection();
  await wait(60_000);
  expect(socket.sent).toEqual([]);
  socket.goUp();
  expect(socket.sent.map(([event]) => event)).toEqual([
    'client:register',
    'presence:subscribe',
    'connection:request',
  ]);
  await wait(60_000);
  // Pings run only while the line is up: three in this minute, none in the minute before it.
  expect(socket.count('ping')).toBe(3);
});

test('the server can sign the account out', async () => {
  const revoked = jest.fn();
  setSessionRevokedHandler(revoked);
  const { socket } = await startClient();
  socket.arrive('session:revoked');
  expect(revoked).toHaveBeenCalledTimes(1);
});

test('a phone host that must allow its capture again says so for itself alone', async () => {
  const { client, socket } = await startClient();
  const told = jest.fn();
  client.onCaptureReauth(told);
  await client.requestConnection(HOST);
  // The first message names another host and is ignored, so the callback hears the second alone.
  socket.arrive('capture:reauth', { clientId: '999999999', pending: true });
  socket.arrive('capture:reauth', { clientId: HOST, pending: false, reason: 'failed' });
  expect(told.mock.calls).toEqual([[false, 'failed']]);
});

test.each([
  ['first when the viewer prefers it', true, 'm=video 9 RTP 45 96'],
  ['in its place otherwise', false, 'm=video 9 RTP 96 45'],
])('the AV1 codec stands %s', async (_where, preferred, offered) => {
  const session = await startClient();
  const { client, peer } = session;
  await client.requestConnection(HOST, null, 'unattended', false, preferred);
  await session.answer();
  const sdp = 'm=video 9 RTP 96 45\r\na=rtpmap:96 VP8/90000\r\na=rtpmap:45 AV1/90000';
  peer().createOffer.mockResolvedValue({ sdp });
  // Losing the link makes the client offer again, this time with the SDP above. Payload numbers in
  // an m= line stand in order of preference, and 45 is AV1 here, so preferring it turns '96 45'
  // into '45 96'.
  peer().become('disconnected');
  await wait();
  expect(peer().localDescription?.sdp.split('\r\n')[0]).toBe(offered);
});

test('each attempt to connect shows the token of its moment, or none', async () => {
  const tokens = ['first', 'second', null];
  // Once the list is used up the source throws. Having no token (null) and failing to get one both
  // lead to an attempt that shows none, not to an attempt that is never made.
  const { askedToken } = await startClient(async () => {
    if (tokens.length === 0) throw new Error('signed out');
    return tokens.shift();
  });
  const shown = [await askedToken(), await askedToken(), await askedToken(), await askedToken()];
  expect(shown).toEqual([{ token: 'first' }, { token: 'second' }, {}, {}]);
});

test('a line that the server has turned away is opened again', async () => {
  const { socket } = await startClient();
  // Marked inactive before it goes down, so that the client itself has to call connect, and
  // exactly once within five seconds.
  socket.active = false;
  socket.goDown();
  await wait(5000);
  expect(socket.connect).toHaveBeenCalledTimes(1);
});

describe('an end that comes from outside is told once and leaves nothing behind', () => {
  // Each row holds the event, its payload, the method that registers the callback and the values
  // it must be called with. Where the server gives no reason the client fills one in: 'declined'
  // for a refusal, 'unattended_revoked' for a terminated session.
  test.each([
    ['connection:refused', {}, 'onConnectionRefused', ['declined']],
    ['connection:refused', { reason: 'timeout' }, 'onConnectionRefused', ['timeout']],
    ['connection:error', { code: 'guest_token_required' }, 'onGuestTokenRequired', []],
    ['connection:error', { code: 'guest_denied' }, 'onGuestDenied', []],
    ['connection:error', { code: 'guest_cannot_view' }, 'onGuestCannotView', []],
    ['connection:error', { code: 'email_not_verified' }, 'onEmailNotVerified', []],
    ['connection:error', { code: 'solicitation_rate_limited' }, 'onSolicitationRateLimited', []],
    ['connection:rejected-by-admin', { reason: 'no' }, 'onApprovalRejected', ['no']],
    ['connection:expired', {}, 'onApprovalExpired', []],
    ['session:terminated', {}, 'onSessionTerminated', ['unattended_revoked']],
  ] as const)('%s %j', async (event, payload, slot, values) => {
    const { client, socket, peer, statuses } = await startClient();
    const told = jest.fn();
    client[slot](told);
    await client.requestConnection(HOST);
    socket.arrive(event, payload);
    // Two more endings follow the first. Neither may reach a callback or add a status after the
    // single 'failed'.
    socket.arrive('session:ended');
    socket.arrive('connection:error', { code: 'host_offline' });
    expect(told.mock.calls).toEqual([values]);
    expect(peer().isClosed).toBe(true);
    expect(statuses.slice(1)).toMatchObject([{ status: 'failed', peerId: HOST }]);

    // After such an end a retry asks nobody, since the count stays at the one request made above,
    // and disconnect has no session left to end on the server.
    await client.retryConnection();
    client.disconnect();
    expect(socket.count('connection:request')).toBe(1);
    expect(socket.count('session:end')).toBe(0);
    expect(jest.getTimerCount()).toBe(0);
  });
});

test.each([
  ['the other side ends it', 'disconnected', null],
  ['a phone stops sharing', 'failed', HOST],
])('a session is over when %s', async (_why, status, peerId) => {
  const session = await startClient();
  await session.reach();
  // The server's ending reports no peer, while a host that stops sharing is reported as failed
  // together with its id. The lost link that follows must not start a reconnection in either case.
  if (peerId === null) session.socket.arrive('session:ended');
  else session.peer().channel('hid').emit('message', '{"type":"host:sharing-stopped"}');
  session.peer().become('disconnected');
  expect(session.statuses.slice(2)).toMatchObject([{ status, peerId }]);
});

test('an established guest session ends, where another would reconnect', async () => {
  const session = await startClient();
  const ended = jest.fn();
  session.client.onGuestEnded(ended);
  await session.reach('secret', 'guest');
  // The host going offline changes nothing by itself. Only the refusal ends the session, and as it
  // is already established, guest_denied goes to onGuestEnded, not to onGuestDenied as it does
  // before a connection.
  session.socket.arrive('client:offline', { clientId: HOST });
  expect(session.reported()).toEqual(['connecting', 'connected']);
  session.socket.arrive('connection:error', { code: 'guest_denied' });
  expect(ended).toHaveBeenCalledTimes(1);
  expect(session.reported()).toEqual(['failed']);
});

test('the screen hears that the host decides, unless something came first', async () => {
  const { client, socket } = await startClient();
  const awaiting = jest.fn();
  client.onAwaitingHostDecision(awaiting);
  await client.requestConnection(HOST);
  // The response comes before the screen would be told that the host is deciding, and so cancels
  // that. The retry gets no response, so the callback is called within 1500 ms.
  socket.arrive('connection:response', { accepted: true });
  await wait(1500);
  expect(awaiting).not.toHaveBeenCalled();
  await client.retryConnection();
  await wait(1500);
  expect(awaiting).toHaveBeenCalledTimes(1);
});

describe('the last words of a session', () => {
  /** Whoever quits lets go of a key at that moment; the channel closes once the host has heard of it. */
  async function quit() {
    const session = await startClient();
    await session.reach();
    session.reported();
    const hid = session.peer().channel('hid');
    // Leaves the channel closing without its close event, so that each test decides when, or
    // whether, the host has heard.
    jest.spyOn(hid, 'close').mockImplementation(() => {
      hid.readyState = 'closing';
    });
    session.client.sendHid({ kind: 'key_up', keyCode: 16 });
    session.client.disconnect();
    return { ...session, hid };
  }
  // In order: whether the peer connection is closed, how many session:end messages were sent, and
  // whether the socket is still up.
  const ends = ({ socket, peer }: Awaited<ReturnType<typeof quit>>) => [
    peer().isClosed,
    socket.count('session:end'),
    socket.connected,
  ];

  test.each([
    ['the host has heard them', 400, true],
    ['a second has passed', 1000, false],
  ])('hold the line until %s', async (_when, milliseconds, isHeard) => {
    const session = await quit();
    // One millisecond before the moment, at 399 or 999, nothing has ended yet. Then either the
    // close event ends it at once, or the last millisecond makes up the full second that the
    // client waits at most.
    await wait(milliseconds - 1);
    expect(ends(session)).toEqual([false, 0, true]);
    if (isHeard) session.hid.emit('close');
    else await wait(1);
    expect(ends(session)).toEqual([true, 1, false]);
    const goodbye = session.socket.sent.slice(-2).map(([event]) => event);
    expect(goodbye).toEqual(['session:end', 'presence:unsubscribe']);
    // By now the session is over, so a late loss of the link must bring no status, no second
    // goodbye and no timer.
    session.peer().become('disconnected');
    await wait(60_000);
    expect([ends(session), session.reported()]).toEqual([[true, 1, false], []]);
    expect(jest.getTimerCount()).toBe(0);
  });

  test('go before the next session, which speaks under the same name', async () => {
    const { hid } = await quit();
    const openSocket = jest.fn(() => new FakeSocket());
    const env = { openSocket, createPeerConnection: jest.fn(), captureMicrophone: jest.fn() };
    // Two further clients under the same id. Both have to wait for the goodbye of the first, and
    // the one dropped meanwhile must never open a socket, which leaves one call in the end.
    const [next, dropped] = [env, env].map((world) => new WebRTCClient(VIEWER, [], '', world));
    void next?.connect('https://signalling.test', 'token');
    void dropped?.connect('https://signalling.test', 'token').catch(() => {});
    dropped?.disconnect();
    // Well under the second that a goodbye may take, so it is the close event below that lets the
    // next client through.
    await wait(100);
    expect(openSocket).not.toHaveBeenCalled();
    hid.emit('close');
    await wait();
    expect(openSocket).toHaveBeenCalledTimes(1);
  });
});

test('a screen that closes while the offer is made asks nobody', async () => {
  const { client, socket } = await startClient();
  const asking = client.requestConnection(HOST);
  client.disconnect();
  await asking;
  // Neither the subscription nor the request has left, as both come after the offer; nor is there
  // an unsubscription, for nothing was subscribed to.
  expect(socket.sent.map(([event]) => event)).toEqual(['client:register', 'session:end']);
  expect(jest.getTimerCount()).toBe(0);
});

describe('while an administrator decides', () => {
  // Brings a session to the point where request r1 waits for approval, and clears the statuses so
  // far, so that a test sees only what comes after.
  async function awaitApproval() {
    const session = await startClient();
    await session.client.requestConnection(HOST);
    session.socket.arrive('connection:sent', { status: 'pending_approval', requestId: 'r1' });
    session.reported();
    return session;
  }
  const refreshed = (session: Awaited<ReturnType<typeof awaitApproval>>) =>
    session.socket.sent.filter(([event]) => event === 'connection:offer-refreshed');

  test('the server gets a fresh offer for this request alone', async () => {
    const session = await awaitApproval();
    // The refreshed offer goes out without its candidate lines, while the rest of the SDP stays as
    // it was made. The refresh for r2 is ignored, since r1 is the request that is waiting.
    session.peer().createOffer.mockResolvedValue({ sdp: 'v=0\na=candidate:1\na=mid:0\n' });
    session.socket.arrive('connection:offer-refresh', { requestId: 'r2' });
    session.socket.arrive('connection:offer-refresh', { requestId: 'r1' });
    await wait();
    expect(refreshed(session)).toEqual([
      ['connection:offer-refreshed', { requestId: 'r1', sdp: 'v=0\na=mid:0\n' }],
    ]);
  });

  test.each([
    [
      'too long',
      (session) => session.peer().createOffer.mockResolvedValue({ sdp: 'x'.repeat(8193) }),
    ],
    ['too late', (session) => session.socket.arrive('connection:approved-by-admin')],
  ] as [string, (session: Awaited<ReturnType<typeof awaitApproval>>) => void][])(
    'an offer that is %s is not sent',
    async (why, spoil) => {
      const session = await awaitApproval();
      // The moment matters. The long SDP has to be in place before the refresh is asked for,
      // whereas the approval has to arrive after that, while the offer is still being made.
      if (why === 'too long') spoil(session);
      session.socket.arrive('connection:offer-refresh', { requestId: 'r1' });
      if (why === 'too late') spoil(session);
      await wait();
      expect(refreshed(session)).toEqual([]);
    },
  );

  test('the host’s answer to an earlier request, approved first, is not taken for this one’s', async () => {
    const session = await awaitApproval();
    const { client, socket, peer } = session;
    // The host's answer names no request. Only the approval before it tells which request it
    // belongs to, so an answer that follows the approval of r1 must be left alone once r2 is the
    // current one.
    const approve = async (requestId: string) => {
      socket.arrive('connection:approved-by-admin', { requestId });
      socket.arrive('connection:response', { accepted: true });
      socket.arrive('sdp:answer', { sdp: `answer to ${requestId}` });
      await wait();
    };
    await client.retryConnection();
    socket.arrive('connection:sent', { status: 'pending_approval', requestId: 'r2' });
    await approve('r1');
    expect(peer().remoteDescription).toBeNull();
    await approve('r2');
    expect(peer().remoteDescription?.sdp).toBe('answer to r2');
  });

  test('no step begins, and a decision on another request changes nothing', async () => {
    const session = await awaitApproval();
    // While approval is pending, a lost link, a superseded host and the expiry of another request
    // would each be a wrong reason to act: for a whole minute no status may change.
    session.peer().become('disconnected');
    session.socket.arrive('host:superseded', { clientId: HOST });
    session.socket.arrive('connection:expired', { requestId: 'r2' });
    await wait(60_000);
    expect(session.reported()).toEqual([]);
    session.socket.arrive('connection:approved-by-admin', { requestId: 'r1' });
    // With the approval of r1 the waiting is over, and an ordinary error counts again.
    session.socket.arrive('connection:error', { code: 'host_offline' });
    expect(session.reported()).toEqual(['failed']);
  });
});

test('what is said of an earlier request leaves a session alone', async () => {
  const session = await startClient();
  const { socket, peer, reported } = session;
  await session.reach();
  // A phone that was asked before this host may let its prompt run out.
  socket.arrive('connection:refused', { reason: 'timeout' });
  socket.arrive('connection:sent', { status: 'pending_approval', requestId: 'r1' });
  socket.arrive('connection:expired', { requestId: 'r1' });
  socket.arrive('connection:rejected-by-admin', { requestId: 'r1' });
  // The session is still the established one, so losing the link leads to a reconnection with an
  // sdp:offer and not to a new request.
  peer().become('disconnected');
  await wait();
  expect(reported()).toEqual(['connecting', 'connected', 'reconnecting']);
  expect(socket.count('sdp:offer')).toBe(1);
});

test('frames, sounds and reports reach their callbacks, and a failing one ends nothing', async () => {
  const session = await startClient();
  const { client } = session;
  const heard = jest.fn();
  client.onVideoData((image, width, height) => heard('video', [...bytesOf(image)], width, height));
  client.onAudioData((packet) => heard('audio', [...bytesOf(packet)]));
  client.onScreenInfo(() => {
    throw new Error('broken screen');
  });
  client.onDisplays((list, current) => heard('displays', list, current));
  await session.reach();
  // Width and height are little-endian: 0x80, 7 is 0x0780, or 1920, and 0x38, 4 is 0x0438, or
  // 1080. The image starts at the thirteenth byte, here the single 9.
  const frame = new Uint8Array([0, 0, 0, 0, 0x80, 7, 0, 0, 0x38, 4, 0, 0, 9]);
  session.peer().channel('video').emit('message', frame.buffer);
  session
    .peer()
    .channel('audio')
    .emit('message', new Uint8Array([1, 2]).buffer);
  const hid = session.peer().channel('hid');
  // The callback for this one throws. The two messages after it must still arrive, which they do
  // because each message is handled inside its own try.
  hid.emit('message', '{"type":"screen_info","width":1,"height":1}');
  hid.emit('message', '{"type":"displays","list":[],"currentId":3}');
  hid.emit('message', '{"type":"host_info","platform":"android"}');
  expect(heard.mock.calls).toEqual([
    ['video', [9], 1920, 1080],
    ['audio', [1, 2]],
    ['displays', [], 3],
  ]);
  expect(client.getHostPlatform()).toBe('android');
});

test('a sender says whether its message left', async () => {
  const session = await startClient();
  expect(session.client.sendChat('too early')).toBe(false);
  await session.reach();
  const hid = session.peer().channel('hid');
  // A channel that exists but hasn't opened yet refuses as well. hid.sent, checked below, holds
  // neither of the two early chats.
  hid.readyState = 'connecting';
  expect(session.client.sendChat('early')).toBe(false);
  hid.readyState = 'open';
  expect(session.client.sendWatermark('')).toBe(true);
  session.client.sendHid({ kind: 'key_down', key: 'é' });
  expect(hid.sent).toEqual([
    { type: 'watermark', identity: '', required: false },
    { type: 'hid', kind: 'key_down', key: 'é' },
  ]);
});

test('an answer that the connection still owes fails with it', async () => {
  const session = await startClient();
  await session.reach();
  const telemetry = session.client.requestTelemetry();
  const inventory = session.client.requestInventory();
  // Settles the inventory request alone. The telemetry request stays open until disconnect rejects
  // it.
  session.peer().channel('hid').emit('message', '{"type":"inventory_report","requestId":"inv-1"}');
  expect(await inventory).toBe('{}');
  session.client.disconnect();
  await expect(telemetry).rejects.toThrow('Session terminée.');
});

test('work whose answer can no longer come is not waited for once the session is given up', async () => {
  const session = await startClient();
  await session.reach();
  const script = session.client.runApprovedScript('powershell', 'sfc /scannow', 45 * 60_000);
  // The expectation is attached before the clock moves. The promise rejects during the wait, and
  // without a handler by then it would count as an unhandled rejection.
  const isOver = expect(script).rejects.toThrow('Session terminée.');
  session.socket.goDown();
  session.peer().become('disconnected');
  // Far less than the 45 minutes that the script itself may take, so it is the session's failure
  // that rejects it and not its own time limit.
  await wait(5 * 60_000);
  expect(session.reported().at(-1)).toBe('failed');
  await isOver;
});

test('the link is judged every two seconds while it is up and the app is in front', async () => {
  const session = await startClient();
  const judged = jest.fn();
  session.client.onQuality(judged);
  await session.reach();
  session.client.reportFps(15);
  // Not a number, so it is ignored and the 15 before it stays in force for both judgements.
  session.client.reportFps(Number.NaN);
  await wait(4000);
  expect(judged.mock.calls).toEqual(Array(2).fill(['yellow', { rttMs: 50, fps: 15 }]));
  session.client.suspend();
  // Hearing 'connected' in the background must not start the judging again; only resume does.
  session.peer().become('connected');
  await wait(10_000);
  expect(judged).toHaveBeenCalledTimes(2);
  session.client.resume();
  await wait(2000);
  expect(judged).toHaveBeenCalledTimes(3);
});

test('the link that is judged is the one in use', async () => {
  const session = await startClient();
  const judged = jest.fn();
  session.client.onQuality(judged);
  await session.reach();
  session.socket.arrive('host:superseded', { clientId: HOST });
  await wait();
  // Fake peers otherwise give the 50 ms seen in the test above. With no stats at all the verdict
  // is 'unknown', which shows that this peer was read.
  jest.spyOn(session.peer(), 'getStats').mockResolvedValue([]);
  await session.answer();
  await wait(2000);
  expect(judged.mock.calls).toEqual([['unknown', {}]]);
});

test('a relay that was told too late for the start still reaches the session', async () => {
  const relay = { urls: ['turn:relay'], username: 'u', credential: 'c' };
  // Three refusals in a row, after which the relay is given. The client has to keep trying beyond
  // its start to get there.
  const refusals = [503, 503, 503].map((status) => new Response('', { status }));
  jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async () => refusals.shift() ?? new Response(JSON.stringify(relay)));
  const session = await startClient('token', { urls: 'stun:two' });
  await session.reach();
  await wait(2 * 60_000);
  // setConfiguration replaces the whole configuration, and a peer connection rejects a changed
  // pool size once it has a local description, so the size has to be passed along unchanged.
  expect(session.peer().setConfiguration.mock.calls).toMatchObject([
    [{ iceServers: [{}, relay], iceCandidatePoolSize: 10 }],
  ]);
});

describe('where only the relay leads to the host, and is told too late for the offer', () => {
  /** No phone reads an offer outside a request, and whoever was let in a moment ago isn't asked about again. */
  async function ask(host: 'phone' | 'computer', toldMs: number, answeredMs: number) {
    const relay = { urls: ['turn:relay'], username: 'u', credential: 'c' };
    jest.spyOn(globalThis, 'fetch').mockImplementation(async () => {
      await new Promise((resolve) => setTimeout(resolve, toldMs));
      return new Response(JSON.stringify(relay));
    });
    const session = await startClient('token', { urls: 'stun:two' });
    const { client, socket, peer } = session;
    // Only the first answer takes its time. It is set to 0 after that, so later asks are answered
    // at once.
    let waitMs = answeredMs;
    socket.onSent = (event) => {
      const isRead = event === 'connection:request' || (event === 'sdp:offer' && host !== 'phone');
      if (!isRead) return;
      // Both are fixed when the offer leaves, not when the answer comes: a relay told in between
      // doesn't make this attempt reachable, and a later attempt may run on another peer.
      const asked = peer();
      const isReachable =
        hasRelay(asked.configuration?.iceServers ?? []) ||
        asked.setConfiguration.mock.calls.length > 0;
      setTimeout(async () => {
        socket.arrive('sdp:answer', { sdp: 'answer' });
        if (host === 'phone') asked.emit('track', { track: { kind: 'video' } });
        if (isReachable) asked.become('connected');
      }, waitMs);
      waitMs = 0;
    };
    await client.requestConnection(HOST);
    const asked = () => [socket.count('connection:request'), socket.count('sdp:offer')];
    return { ...session, asked };
  }

  // The last column counts requests and sdp:offers. A phone is asked by a second request, [2, 0],
  // a computer by an offer within the session, [1, 1].
  test.each([
    ['a phone, told before its answer,', 'phone', 1500, 3000, [2, 0]],
    ['a phone, told after its answer,', 'phone', 3000, 1500, [2, 0]],
    ['a computer', 'computer', 3000, 1500, [1, 1]],
  ] as const)(
    '%s is asked anew in the way that it reads',
    async (_who, host, told, answered, all) => {
      const { asked, reported } = await ask(host, told, answered);
      // In each row the later of the two times is 3000 ms. Nothing new is asked up to 4999 ms; ten
      // milliseconds later the second ask has been sent, answered and connected.
      await wait(4999);
      expect(asked()).toEqual([1, 0]);
      await wait(10);
      expect(reported().at(-1)).toBe('connected');
      await wait(60_000);
      expect(asked()).toEqual(all);
    },
  );

  test('a phone that a slow line has just reached without the relay is not asked again', async () => {
    const { peer, asked, reported } = await ask('phone', 3000, 1500);
    await wait(4000);
    // Only the property changes and no event is emitted, so the client has to look at the ICE
    // state itself before it asks again. 'connected' follows two seconds later, past the moment
    // when a phone is asked anew above.
    peer().iceConnectionState = 'connected';
    await wait(2000);
    peer().become('connected');
    await wait(60_000);
    expect(reported()).toEqual(['connecting', 'connected']);
    expect(asked()).toEqual([1, 0]);
  });

  test('an administrator who has approved is not asked again', async () => {
    const { socket, asked } = await ask('phone', 3000, 1500);
    socket.arrive('connection:sent', { status: 'pending_approval', requestId: 'r1' });
    socket.arrive('connection:approved-by-admin', { requestId: 'r1' });
    await wait(60_000);
    // The relay came too late here as well, but another request would need a new approval, so it
    // stays at one.
    expect(asked()).toEqual([1, 0]);
  });

  test.each([
    ['is offline for a moment', 'host_offline'],
    ['may not be asked again so soon', 'solicitation_rate_limited'],
  ])('a phone that has accepted and %s is waited for', async (_what, code) => {
    const { socket, reported } = await ask('phone', 3000, 1500);
    const answer = socket.onSent;
    // Put in place after the first request has gone. It meets the second one with an error 50 ms
    // later and hands the socket back to the usual answer, so that the third succeeds. Before a
    // phone has accepted, solicitation_rate_limited ends the attempt; here it only costs another
    // 'reconnecting'.
    socket.onSent = (event) => {
      if (event !== 'connection:request') return;
      socket.onSent = answer;
      setTimeout(() => socket.arrive('connection:error', { code }), 50);
    };
    await wait(60_000);
    expect(reported()).toEqual(['connecting', 'reconnecting', 'reconnecting', 'connected']);
  });

  test('nothing is tried while the app is in the background', async () => {
    const { client, asked } = await ask('phone', 3000, 1500);
    client.suspend();
    await wait(60_000);
    expect(asked()).toEqual([1, 0]);
  });
});

test('the relay gets new credentials while a session lasts; a failure keeps the old ones', async () => {
  const session = await startClient();
  await session.reach();
  const relay = { urls: ['turn:relay'], username: 'u', credential: 'c' };
  // Set up after the session stands, so that only the renewals use these answers. The first one
  // fails and must leave the configuration untouched; the next, within another twenty minutes,
  // brings the relay.
  const answers = [new Response('', { status: 503 }), new Response(JSON.stringify(relay))];
  jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async () => answers.shift() ?? Response.error());
  await wait(20 * 60_000);
  expect(session.peer().setConfiguration).not.toHaveBeenCalled();
  await wait(20 * 60_000);
  expect(session.peer().setConfiguration.mock.calls).toMatchObject([
    [{ iceServers: [{}, relay], iceCandidatePoolSize: 10 }],
  ]);
  // The new credentials aren't tied to the running connection: the retry starts with them too.
  await session.client.retryConnection();
  expect(session.peer().configuration).toMatchObject({ iceServers: [{}, relay] });
});
