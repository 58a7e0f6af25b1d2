import { holdClock } from '../../../tests/unit/holdClock';
import { type NativePeer, viewerOffer } from '../../../tests/unit/native/NativePeer';
import { peers } from '../../../tests/unit/native/nativeWebRtc';
import { pass, sleepThrough, startHost } from '../../../tests/unit/startHost';
import { clearSessionAudit, readSessionAudit } from '../audit/sessionAudit';

holdClock();

const KEY = { type: 'hid', kind: 'key_down', key: 'a' };

describe('a stop', () => {
  test('ends picture, voice, input and admission at once, and tells the viewers why', async () => {
    const { host, socket, enter, request, told, sent } = await startHost();
    const ana = await enter('ana', { sdp: viewerOffer({ speaks: true }) });
    await request('ben', { unattended: true });
    await ana.heard();

    const stopped = host.stopSharing();
    host.sendChat('still here?');
    await ana.say(KEY);
    await request('cy', { unattended: true });
    expect(await ana.heard()).toEqual([{ type: 'host:sharing-stopped' }]);
    expect([told('onGesture'), ana.peer.line('video')?.isSending]).toEqual([[], false]);
    expect(ana.peer.line('audio')?.isPlayed).toBe(false);
    expect(peers.map(({ isClosed }) => isClosed)).toEqual([false, true]);

    await pass(100);
    await stopped;
    expect([ana.peer.isClosed, socket.connected, jest.getTimerCount()]).toEqual([true, false, 0]);
    expect(sent('host:controlled').at(-1)).toEqual({ active: false });
  });

  test.each([
    ['nobody', 0],
    ['a quick viewer', 100],
    ['a slow viewer', 300],
  ])('waits for %s for %i ms', async (who, milliseconds) => {
    const { host, socket, enter } = await startHost();
    if (who !== 'nobody')
      (await enter('ana')).peer.channel('hid').stalled = who === 'a slow viewer';
    const since = Date.now();
    void host.stopSharing();
    while (socket.connected) await pass(1);
    expect(Date.now() - since).toBe(milliseconds);
  });

  test('ends by the heartbeat when timers are frozen, whatever the owner does', async () => {
    const { host, enter } = await startHost();
    await enter('ana');
    await enter('ben');
    host.onViewerEvent(() => JSON.parse('{'));
    host.onViewersChanged(() => host.disconnect());
    const stopped = host.stopSharing();
    sleepThrough(1000);
    host.heartbeat();
    await stopped;
    await pass();
    expect(peers.map(({ isClosed }) => isClosed)).toEqual([true, true]);
  });
});

/** The same numbers from 0 to 1 for the same seed. */
function chanceFrom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

type Asked = { viewerId: string; account: string; mayEnter: boolean; isVoid: boolean };

/** Plays one order of events against a host, and checks after each what the test itself knows: who
 * has asked, whom a rule or the user allowed, and what the owner was told. Gives how many came in. */
async function playOrder(seed: number): Promise<number> {
  const chance = chanceFrom(seed);
  const pick = <Item>(items: Item[]) => items[Math.floor(chance() * items.length)];
  peers.length = 0;
  await clearSessionAudit();
  const { host, socket, goUp, candidate, holdCaptures, told } = await startHost();
  const captures = holdCaptures();
  const guestMode = chance() < 0.1;
  let autoAccept = false;
  let isStopped = false;
  let joins = 0;
  host.setGuestMode(guestMode);
  host.setAutoAcceptProvider(() => autoAccept);

  /** By offer, which names a request beyond doubt. */
  const asked = new Map<string, Asked>();
  const prompts = new Set<string>();
  const shown = new Set<string>();
  /** Until when somebody who was in, or on the way up, comes back without a question. */
  const knownUntil = new Map<string, number>();
  const meet = (person: string) => knownUntil.set(person, Date.now() + 30_000);
  /** The peers that have come up, and those of them that are up still. */
  const cameUp = new Set<NativePeer>();
  const up = new Set<NativePeer>();
  let lived: NativePeer[] = [];
  host.onConsentRequest(({ viewerId }) => prompts.add(viewerId));
  host.onConsentResolved(({ viewerId }) => prompts.delete(viewerId));
  host.onViewerEvent(({ kind, viewerId, requesterEmail }) => {
    const person = `${viewerId} ${requesterEmail}`;
    if (kind === 'left') {
      shown.delete(person);
      meet(person);
    } else shown.add(person);
  });
  const askerOf = (peer: NativePeer) => asked.get(peer.remote?.sdp ?? '');
  const living = () => peers.filter((peer) => !peer.isClosed);
  const newestOf = (viewerId: string) =>
    [...asked.values()].findLast((one) => one.viewerId === viewerId);
  const voidAll = () => {
    for (const one of asked.values()) one.isVoid = true;
  };

  function request(): void {
    if (!socket.connected) return;
    const viewerId = pick(['ana', 'ben', 'cy']) ?? '';
    const account = chance() < 0.8 ? viewerId : 'eve';
    const [unattended, guest] = [chance() < 0.3, chance() < 0.5];
    const person = `${viewerId} ${account}`;
    const [beforeSdp, before] = [...asked].findLast(([, one]) => one.viewerId === viewerId) ?? [];
    const isOnTheWay =
      before?.mayEnter &&
      !before.isVoid &&
      !peers.some(({ remote, isClosed }) => isClosed && remote?.sdp === beforeSdp);
    // Another account under the same ID ends their way, and takes back no yes.
    if (isOnTheWay) meet(`${viewerId} ${before.account}`);
    const isKnown = shown.has(person) || Date.now() < (knownUntil.get(person) ?? 0);
    const mayEnter = guestMode ? guest : unattended || autoAccept || isKnown;
    const sdp = viewerOffer({ speaks: chance() < 0.3 });
    asked.set(sdp, { viewerId, account, mayEnter, isVoid: isStopped });
    const fields = { viewerId, hostId: account, requesterEmail: account, unattended, guest, sdp };
    socket.arrive('connection:request', fields);
  }

  function accept(): void {
    const viewerId = pick([...prompts]) ?? 'ana';
    const newest = newestOf(viewerId);
    if (newest && prompts.has(viewerId)) newest.mayEnter = true;
    void host.acceptConsent(viewerId);
  }

  function comeUp(): void {
    const peer = pick(living().filter((one) => one.local && !cameUp.has(one)));
    if (!peer) return;
    cameUp.add(peer);
    up.add(peer);
    joins += 1;
    peer.connect();
    peer.openChannel('hid');
  }

  function drop(): void {
    const peer = pick(living());
    if (!peer) return;
    up.delete(peer);
    peer.become('failed');
  }

  function stop(): void {
    isStopped = true;
    voidAll();
    if (chance() < 0.7) void host.stopSharing();
    else host.disconnect();
  }

  function terminate(): void {
    voidAll();
    socket.arrive('session:terminated', {});
    knownUntil.clear();
  }

  const takeCapture = () => captures.splice(Math.floor(chance() * captures.length), 1)[0];
  const events: [weight: number, event: () => unknown][] = [
    [20, request],
    [10, accept],
    [2, () => host.declineConsent(pick([...prompts]) ?? 'ana')],
    [20, () => takeCapture()?.grant()],
    [4, () => takeCapture()?.refuse(new Error('NotAllowedError'))],
    [16, comeUp],
    [3, drop],
    [3, () => candidate(pick(['ana', 'ben', undefined]), 'road')],
    [2, () => (autoAccept = !autoAccept)],
    [3, () => host.onAppBackground()],
    [5, () => host.onAppForeground()],
    [3, () => host.reproposeStalledCapture()],
    [1, () => socket.connected && socket.goDown(pick(['io server disconnect', 'transport close']))],
    [4, () => !socket.connected && goUp()],
    [2, () => socket.connected && terminate()],
    [2, () => pass(50)],
    [4, () => [sleepThrough(pick([1000, 31_000]) ?? 0), host.heartbeat()]],
    [1, stop],
  ];
  const lots = events.flatMap(([weight, event]) => Array.from({ length: weight }, () => event));

  function check(): void {
    const viewerIds = living().map((peer) => askerOf(peer)?.viewerId);
    expect(new Set(viewerIds).size).toBe(viewerIds.length);
    for (const peer of living()) {
      const { viewerId = '', account, mayEnter, isVoid } = askerOf(peer) ?? {};
      expect({ mayEnter, listed: host.viewerLabel(viewerId) }).toEqual({
        mayEnter: true,
        listed: account,
      });
      if (up.has(peer)) expect(shown).toContain(`${viewerId} ${account}`);
      if (!isVoid) continue;
      // All that may outlive the end of its request is a viewer who is being told of a stop.
      expect({ viewerId, isBeingTold: isStopped && up.has(peer) }).toMatchObject({
        isBeingTold: true,
      });
      peer.channel('hid').say(KEY);
      expect([peer.line('video')?.isSending, told('onGesture')]).toEqual([false, []]);
    }
    expect(host.viewerCount()).toBe(shown.size);
    const lastIdle = told('onCaptureIdle').at(-1);
    if (lastIdle === true) expect(living()).toEqual([]);
  }

  for (let step = 0; step < 80; step += 1) {
    const outcome = pick(lots)?.();
    if (outcome instanceof Promise) await outcome;
    // Often the next event falls into the middle of what this one has set going.
    if (chance() < 0.4) {
      for (let turn = Math.floor(chance() * 25); turn > 0; turn -= 1) await Promise.resolve();
    } else {
      await pass();
      check();
    }
    for (const peer of lived) {
      const { viewerId, account, isVoid } = askerOf(peer) ?? {};
      if (peer.isClosed && !isVoid) meet(`${viewerId} ${account}`);
    }
    lived = living();
  }

  stop();
  for (const capture of captures) capture.grant();
  await pass(300);
  expect({ living: living(), shown, prompts, timers: jest.getTimerCount() }).toEqual({
    living: [],
    shown: new Set(),
    prompts: new Set(),
    timers: 0,
  });
  const log = (await readSessionAudit()).map(({ event }) => event);
  expect(log.filter((event) => event === 'close')).toHaveLength(log.length / 2);
  return joins;
}

test('in any order of events, every live peer is listed and was admitted, and after Stop nothing lives', async () => {
  let joins = 0;
  for (let seed = 1; seed <= 400; seed += 1) {
    joins += await playOrder(seed).catch((failure) => {
      throw new Error(`Order ${seed}: ${failure.message}`, { cause: failure });
    });
  }
  // Orders in which nobody got in would prove nothing.
  expect(joins).toBeGreaterThan(600);
}, 300_000);
