import { deepStrictEqual, match, ok, strictEqual } from 'node:assert/strict';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { after, before, beforeEach, test } from 'node:test';
import { eventually, TestViewer } from './computer/TestViewer.ts';
import type { Identity } from './identity.ts';
import { attachSignalling, type Signalling } from './signalling.ts';

const HOST = '100200300';
const account = (accountId: string): Identity => {
  return { kind: 'account', accountId, loginId: accountId, email: `${accountId}@example.test` };
};
const TOKENS: Record<string, Identity> = {
  ada: account('ada'),
  bob: account('bob'),
  machine: { kind: 'machine', clientId: HOST, ownerId: 'ada' },
  guestPhone: { kind: 'guestHost', clientId: '777000777' },
  guest: { kind: 'guest', clientId: '777000777' },
  opened: { kind: 'unattended', clientId: HOST, accountId: 'ada' },
};

let server: Server;
let url: string;
let signalling: Signalling;
const clients: TestViewer[] = [];

/** A client that has registered, or has been told why it can't. */
async function join(token: string, id: string): Promise<TestViewer> {
  const client = new TestViewer(url, token, id);
  clients.push(client);
  await eventually(() => client.events[0]);
  return client;
}

const requestsAt = (host: TestViewer) =>
  host.events.filter(({ event }) => event === 'connection:request').map(({ payload }) => payload);

before(async () => {
  server = createServer();
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  url = `http://127.0.0.1:${port}`;
  signalling = attachSignalling(server, (token) => TOKENS[token] ?? null, {
    ownerOf: (clientId) => (clientId === HOST ? 'ada' : null),
  });
});
beforeEach(() => {
  for (const client of clients.splice(0)) client.leave();
  signalling.requests.terminate(HOST);
});
after(async () => {
  for (const client of clients) client.leave();
  await signalling.close();
});

test('an ID is only for whom it belongs to', async () => {
  const cases = [
    ['machine', HOST, 'client:registered'],
    ['machine', '100200301', 'error'],
    ['ada', 'v-123456789', 'client:registered'],
    ['bob', 'v-123456789', 'error'],
    ['bob', '555000555', 'client:registered'],
    ['ada', '555000555', 'error'],
    ['bob', HOST, 'error'],
    ['guest', '777000777', 'error'],
    ['nobody', 'v-1', 'connect_error'],
  ] as const;
  for (const [token, id, outcome] of cases) {
    const client = await join(token, id);
    strictEqual(client.events[0]?.event, outcome, `${token} as ${id}`);
  }
  const refusal = clients.find(({ id, events }) => id === HOST && events[0]?.event === 'error');
  strictEqual(refusal?.events[0]?.payload.code, 'host_id_owned');
});

test('a phone gets its ID as soon as another account lets go of it', async () => {
  const first = await join('ada', '555000555');
  const second = await join('bob', '555000555');
  second.tell('ping', {});
  strictEqual((await second.event('pong')).registered, false);
  first.leave();
  await eventually(() => !signalling.isOnline('555000555'));
  second.tell('ping', {});
  await eventually(() => second.events.find(({ payload }) => payload.registered === true));
});

test('a host learns who asks from the service, not from the viewer', async () => {
  const host = await join('machine', HOST);
  const viewer = await join('ada', 'v-1');
  const lies = {
    hostId: 'bob',
    unattended: true,
    guest: true,
    requesterEmail: 'boss@example.test',
  };
  await viewer.ask(HOST, lies);
  await viewer.ask(HOST, { unattendedToken: 'opened' });
  const stranger = await join('bob', 'v-2');
  await stranger.ask(HOST, { unattendedToken: 'opened' });
  await eventually(() => requestsAt(host).length === 3);
  deepStrictEqual(
    requestsAt(host).map(({ viewerId, hostId, unattended, guest, requesterEmail }) => {
      return [viewerId, hostId, unattended, guest, requesterEmail];
    }),
    [
      ['v-1', 'ada', false, false, 'ada@example.test'],
      ['v-1', 'ada', true, false, 'ada@example.test'],
      ['v-2', 'bob', false, false, 'bob@example.test'],
    ],
  );
  const log = signalling.log.entries.filter(({ from }) => from === 'v-2').map(({ event }) => event);
  deepStrictEqual(log.slice(0, 2), ['client:register', 'connection:request']);
  ok(!String(signalling.log).includes('opened'), 'the log shows a token');
});

test('a phone that shares itself as a guest is only for who has its code', async () => {
  await join('guestPhone', '777000777');
  const codes = [
    [{}, 'guest_token_required'],
    [{ guestToken: 'opened' }, 'guest_denied'],
  ] as const;
  for (const [more, code] of codes) {
    const viewer = await join('ada', 'v-1');
    await viewer.ask('777000777', more);
    strictEqual((await viewer.event('connection:error')).code, code);
    viewer.leave();
  }
});

test('a refusal reaches the viewer whom the host meant', async () => {
  const host = await join('machine', HOST);
  const [first, second] = [await join('ada', 'v-1'), await join('ada', 'v-2')];
  await first.ask(HOST);
  await host.event('connection:request');
  await second.ask(HOST);
  await eventually(() => requestsAt(host).length === 2);
  // Phones name the account only: whoever has waited longest is meant.
  host.tell('connection:response', {
    accepted: false,
    hostId: 'ada',
    clientId: HOST,
    reason: 'timeout',
  });
  strictEqual((await first.event('connection:refused')).reason, 'timeout');
  strictEqual(
    second.events.some(({ event }) => event === 'connection:refused'),
    false,
  );
});

test('a viewer that has left takes its refusal, and a termination ends its question', async () => {
  const host = await join('machine', HOST);
  const [gone, second, third] = [
    await join('ada', 'v-1'),
    await join('ada', 'v-2'),
    await join('ada', 'v-3'),
  ];
  const refuse = (reason: string) =>
    host.tell('connection:response', { accepted: false, hostId: 'ada', clientId: HOST, reason });
  const askAndLeave = async () => {
    await gone.ask(HOST);
    gone.tell('session:end', { peerId: HOST });
    await host.event('session:ended');
    host.events.length = 0;
  };
  await askAndLeave();
  await second.ask(HOST);
  await host.event('connection:request');
  refuse('timeout');
  refuse('declined');
  strictEqual((await second.event('connection:refused')).reason, 'declined');

  await askAndLeave();
  signalling.requests.terminate(HOST, 'policy');
  strictEqual((await host.event('session:terminated')).reason, 'policy');
  await third.ask(HOST);
  await host.event('connection:request');
  refuse('declined');
  await third.event('connection:refused');
});

test('a host whose token is no longer good is sent away, a viewer stays', async () => {
  TOKENS.brief = account('ada');
  const [host, viewer] = [await join('brief', '555000555'), await join('brief', 'v-1')];
  delete TOKENS.brief;
  strictEqual((await host.event('disconnect')).reason, 'io server disconnect');
  viewer.tell('__proto__', {});
  viewer.tell('ping', {});
  strictEqual((await viewer.event('pong')).registered, true);
});

test('answers are withheld from one client only, and only for a while', async () => {
  const [host, viewer] = [await join('machine', HOST), await join('ada', 'v-1')];
  const answerAgain = signalling.withhold('pong', HOST);
  host.tell('ping', {});
  host.tell('client:register', { clientId: HOST });
  viewer.tell('ping', {});
  await viewer.event('pong');
  strictEqual((await eventually(() => host.events[1])).event, 'client:registered');
  answerAgain();
  signalling.forget(HOST);
  host.tell('ping', {});
  strictEqual((await host.event('pong')).registered, false);
});

test('an administrator decides before the host hears of it', async () => {
  const host = await join('machine', HOST);
  const viewer = await join('ada', 'v-1');
  signalling.requests.needApproval(true);
  await viewer.ask(HOST);
  const { requestId } = await viewer.event('connection:sent');
  const approved = signalling.requests.approve();
  strictEqual((await viewer.event('connection:offer-refresh')).requestId, requestId);
  viewer.tell('connection:offer-refreshed', { requestId, sdp: 'a fresh offer' });
  await approved;
  await viewer.event('connection:approved-by-admin');
  strictEqual((await host.event('connection:request')).sdp, 'a fresh offer');

  await viewer.ask(HOST);
  await eventually(() => viewer.events.filter(({ event }) => event === 'connection:sent')[1]);
  await signalling.requests.reject('Not today');
  strictEqual((await viewer.event('connection:rejected-by-admin')).reason, 'Not today');
  strictEqual(requestsAt(host).length, 1);

  await viewer.ask(HOST);
  await eventually(() => viewer.events.filter(({ event }) => event === 'connection:sent')[2]);
  const tooLate = signalling.requests.approve();
  viewer.tell('session:end', { peerId: HOST });
  await tooLate;
  host.tell('ping', {});
  await host.event('pong');
  strictEqual(requestsAt(host).length, 1);

  await viewer.ask(HOST);
  await viewer.ask(HOST);
  await eventually(() => signalling.requests.questions.length === 2);
  viewer.tell('session:end', { peerId: HOST });
  await eventually(() => signalling.requests.questions.length === 0);
  signalling.requests.needApproval(false);
});

test('viewers hear when a host goes, and when another takes its place', async () => {
  const host = await join('machine', HOST);
  const viewer = await join('ada', 'v-1');
  viewer.tell('presence:subscribe', { clientId: HOST });
  const next = await join('machine', HOST);
  await viewer.event('host:superseded');
  host.leave();
  next.leave();
  await viewer.event('client:offline');
  const offline = viewer.events.filter(({ event }) => event === 'client:offline');
  strictEqual(offline.length, 1);
  await viewer.ask(HOST);
  viewer.tell('sdp:offer', { clientId: HOST, sdp: 'restart' });
  const refusals = () => viewer.events.filter(({ event }) => event === 'connection:error');
  await eventually(() => refusals().length >= 2);
  match(String(refusals()[0]?.payload.code), /offline/);
});

test('a client that is cut off finds no way in until the time is over, and others do', async () => {
  const viewer = await join('ada', 'v-1');
  const registrations = () => viewer.events.filter(({ event }) => event === 'client:registered');
  const mend = signalling.cut('v-1');
  await viewer.event('connect_error');
  strictEqual((await join('ada', 'v-2')).events[0]?.event, 'client:registered');
  strictEqual(signalling.isOnline('v-1'), false);
  mend();
  await eventually(() => registrations().length === 2);

  const since = Date.now();
  signalling.cut('v-1', 2000);
  await eventually(() => registrations().length === 3);
  ok(Date.now() - since >= 2000);
});
