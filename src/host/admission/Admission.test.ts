import { holdClock } from '../../../tests/unit/holdClock';
import { lastPeer, peers } from '../../../tests/unit/native/nativeWebRtc';
import { HOST } from '../../../tests/unit/startClient';
import { pass, sleepThrough, startHost } from '../../../tests/unit/startHost';
import { clearSessionAudit, readSessionAudit } from '../audit/sessionAudit';

jest.mock('#/platform/device/digest', () => ({ sha256Hex: async () => 'ab'.repeat(32) }));

holdClock();
beforeEach(clearSessionAudit);

const TO_ANA = { hostId: "ana's account", clientId: HOST, viewerId: 'ana' };
const NOT_ALLOWED = new Error('NotAllowedError');
const ended = (reason: string) => expect.objectContaining({ viewerId: 'ana', reason });

test.each([
  ['a guest in guest mode', { guestMode: true }, { guest: true }, 'admitted'],
  ['anybody else there', { guestMode: true, autoAccept: true }, { unattended: true }, 'refused'],
  ['a guest outside it', {}, { guest: true }, 'asked'],
  ['unattended access', {}, { unattended: true }, 'admitted'],
  ['a claim that is not plainly true', {}, { unattended: 'true' }, 'asked'],
  ['anybody under auto-accept', { autoAccept: true }, {}, 'admitted'],
  ["a station's owner", { autoAccept: true, owner: "ana's account" }, {}, 'admitted'],
  ['the owner without auto-accept', { owner: "ana's account" }, {}, 'asked'],
  ['a stranger at a station', { autoAccept: true, owner: 'ben' }, {}, 'asked'],
  ['no account at an ownerless one', { autoAccept: true, owner: null }, { hostId: null }, 'asked'],
  ['an empty account and owner', { autoAccept: true, owner: '' }, { hostId: '' }, 'asked'],
])(
  'the rules on %s',
  async (_who, set: {
    guestMode?: boolean;
    autoAccept?: boolean;
    owner?: string | null;
  }, fields, fate) => {
    const { host, request, sent, told } = await startHost();
    const { owner } = set;
    host.setGuestMode(set.guestMode === true);
    host.setAutoAcceptProvider(() => set.autoAccept === true);
    if (owner !== undefined) {
      host.setAutoAcceptRestrictionProvider(() => ({ ownerOnly: true, ownerUserId: owner }));
    }
    await request('ana', fields);
    const responses = fate === 'asked' ? [] : [{ ...TO_ANA, accepted: fate === 'admitted' }];
    expect(sent('connection:response')).toStrictEqual(responses);
    expect(told('onConsentRequest')).toHaveLength(fate === 'asked' ? 1 : 0);
    expect(peers).toHaveLength(fate === 'admitted' ? 1 : 0);
  },
);

describe('consent', () => {
  test('once accepted: the answer, the response, a safety code and a record', async () => {
    const { host, socket, request, candidate, connect, told } = await startHost();
    await request('ana', { brandingOrgId: 'acme' });
    const ana = { viewerId: 'ana', requesterEmail: 'ana@example.org' };
    expect(told('onConsentRequest')).toEqual([
      { ...ana, brandingOrgId: 'acme', timeoutMs: 30_000 },
    ]);
    candidate('ana', 'one');
    candidate(undefined, 'two');

    expect([await host.acceptConsent('ana'), await host.acceptConsent('ana')]).toEqual([
      true,
      false,
    ]);
    expect(socket.sent.slice(1)).toEqual([
      ['sdp:answer', { sdp: lastPeer().local?.sdp, hostId: 'ana' }],
      ['connection:response', { ...TO_ANA, accepted: true }],
    ]);
    expect(lastPeer().candidates).toEqual(['one', 'two']);
    const { peer } = await connect();
    peer.become('disconnected');
    expect(told('onSafetyCode')).toEqual([
      { ...ana, code: expect.stringMatching(/^(\d{5} ){5}\d{5}$/) },
      { ...ana, code: null },
    ]);
    expect(await readSessionAudit()).toMatchObject([
      { event: 'open', viewerId: 'ana', attended: true, email: 'ana@example.org' },
      { event: 'close', viewerId: 'ana' },
    ]);
  });

  test.each([
    ['declined', 'declined'],
    ['left alone', 'timeout'],
    ['accepted too late', 'timeout'],
  ])('%s, it is refused once', async (how, reason) => {
    const { host, request, sent, told } = await startHost();
    await request('ana');
    if (how === 'declined') host.declineConsent('ana');
    else sleepThrough(30_000);
    if (how === 'left alone') host.heartbeat();
    else expect(await host.acceptConsent('ana')).toBe(false);
    expect(told('onConsentResolved')).toEqual([ended(reason)]);
    sleepThrough(30_000);
    host.heartbeat();
    expect(sent('connection:response')).toEqual([{ ...TO_ANA, accepted: false, reason }]);
    expect(peers).toEqual([]);
  });

  test('asking again brings no second prompt, no more time and no old candidate', async () => {
    const { host, request, candidate, told } = await startHost();
    await Promise.all([request('ana'), request('ben')]);
    candidate('ana', 'old');
    sleepThrough(29_000);
    await Promise.all([request('ana'), request('ben')]);
    candidate('ana', 'new');
    await host.acceptConsent('ana');
    sleepThrough(1000);
    host.heartbeat();
    expect(lastPeer().candidates).toEqual(['new']);
    expect(told('onConsentRequest')).toHaveLength(2);
    expect(told('onConsentResolved')).toMatchObject([
      { reason: 'accepted' },
      { reason: 'timeout' },
    ]);
  });

  test.each(['declined', 'answered by nobody'])(
    'whoever was %s twice leaves those who are in some peace, and keeps nobody from asking',
    async (fate) => {
      const { host, enter, request, told } = await startHost();
      const isAsked = async (viewerId: string, account: string) => {
        await request(viewerId, { hostId: account });
        return told('onConsentRequest').length > 0;
      };
      const askInVain = async () => {
        expect(await isAsked('eve', 'eve')).toBe(true);
        if (fate === 'declined') host.declineConsent('eve');
        else sleepThrough(30_000);
        host.heartbeat();
      };
      await enter('ana');
      await askInVain();
      // By now the first one counts no more.
      sleepThrough(300_000);
      await askInVain();
      await askInVain();
      sleepThrough(29_000);
      expect(await isAsked('tablet', 'eve')).toBe(false);
      expect(await isAsked('ben', 'ben')).toBe(true);
      sleepThrough(1000);
      expect(await isAsked('eve', 'eve')).toBe(true);
    },
  );

  test('another account under the same ID gets a prompt of its own', async () => {
    const { host, request, sent, told } = await startHost();
    await request('ana');
    sleepThrough(20_000);
    await request('ana', { hostId: 'eve' });
    sleepThrough(29_999);
    host.heartbeat();
    expect(told('onConsentResolved')).toEqual([ended('superseded')]);
    expect(told('onConsentRequest')).toHaveLength(2);
    expect(sent('connection:response')).toEqual([]);
  });

  test.each([
    ['unattended access', 'auto_accepted'],
    ['auto-accept', 'auto_accepted'],
    ['being connected', 'superseded'],
  ])('a viewer let in by %s leaves no consent behind', async (rule, reason) => {
    const { host, request, enter, candidate, sent, told } = await startHost();
    if (rule === 'being connected') await enter('ana');
    await request('ana', rule === 'being connected' ? { hostId: 'eve' } : {});
    host.setAutoAcceptProvider(() => rule === 'auto-accept');
    await request('ana', { unattended: rule === 'unattended access' });
    candidate('ana', 'fresh');
    await pass();
    sleepThrough(30_000);
    host.heartbeat();
    expect(told('onConsentResolved')).toEqual([ended(reason)]);
    expect(lastPeer().candidates).toEqual(['fresh']);
    expect(sent('connection:response')).not.toContainEqual(ended('timeout'));
  });
});

describe('the wait for the capture', () => {
  test('keeps the candidates that come meanwhile', async () => {
    const { request, candidate, holdCaptures } = await startHost();
    const captures = holdCaptures();
    await request('ana', { unattended: true });
    candidate('ana', 'early');
    captures[0]?.grant();
    await pass();
    expect(lastPeer().candidates).toEqual(['early']);
  });

  test.each([
    [0, 1],
    [1, 0],
  ])('of two that overlap the newest wins, when they end as %i, %i', async (...order) => {
    const { request, holdCaptures, sent } = await startHost();
    const captures = holdCaptures();
    await request('ana', { unattended: true });
    await request('ana', { unattended: true, sdp: 'v=0 newest' });
    for (const index of order) captures[index]?.grant();
    await pass();
    expect(peers.map(({ remote }) => remote?.sdp)).toEqual(['v=0 newest']);
    expect(sent('connection:response')).toHaveLength(1);
  });

  test.each(['termination', 'stop'])('a %s ends it, and the prompts', async (end) => {
    const { host, socket, request, holdCaptures, sent, told } = await startHost();
    const captures = holdCaptures();
    await request('ben', { unattended: true });
    await request('ana');
    if (end === 'stop') void host.stopSharing();
    else socket.arrive('session:terminated', {});
    // The server tells the viewers of a termination itself.
    expect(sent('connection:response')).toMatchObject(
      end === 'stop' ? [{ viewerId: 'ben', accepted: false, reason: 'declined' }] : [],
    );
    captures[0]?.grant();
    await pass();
    expect(peers).toEqual([]);
    expect(told('onConsentResolved')).toEqual([ended('terminated')]);
    expect(told('onCaptureIdle')).toEqual([false, true]);
  });

  test("the last viewer's departure doesn't rest a capture that another waits for", async () => {
    const { request, enter, holdCaptures, told } = await startHost();
    const ana = await enter('ana');
    holdCaptures();
    await request('ben', { unattended: true });
    ana.peer.become('failed');
    expect(told('onCaptureIdle')).not.toContain(true);
  });

  test('a refusal stalls it until Android is asked again, for ten minutes in all', async () => {
    const { host, request, candidate, holdCaptures, sent, told } = await startHost();
    const captures = holdCaptures();
    await request('ben', { unattended: true });
    sleepThrough(300_000);
    captures.pop()?.refuse(new Error('no encoder'));
    await pass();
    host.reproposeStalledCapture();
    captures.pop()?.refuse(new Error('no encoder'));
    await pass();
    expect(sent('capture:reauth').at(-1)).toEqual({
      viewerId: 'ben',
      pending: false,
      reason: 'failed',
    });
    sleepThrough(300_000);
    host.heartbeat();
    expect(told('onCaptureIdle')).toEqual([false, true]);

    await request('ana');
    void host.acceptConsent('ana');
    captures.pop()?.refuse(NOT_ALLOWED);
    await pass();
    expect(sent('capture:reauth')).toEqual([
      { viewerId: 'ana', pending: true },
      { viewerId: 'ana', pending: false },
      { viewerId: 'ana', pending: false, reason: 'not_validated' },
    ]);

    candidate('ana', 'while stalled');
    host.reproposeStalledCapture();
    expect(captures).toHaveLength(1);
    captures[0]?.grant();
    await pass();
    expect(sent('connection:response')).toEqual([{ ...TO_ANA, accepted: true }]);
    expect(lastPeer().candidates).toEqual(['while stalled']);
    expect(told('onSafetyCode')).toHaveLength(1);
  });
});

describe('who was let in a moment ago', () => {
  test.each([
    ['has just closed its connection', 9_999, {}, 'admitted'],
    ['was away for longer', 10_000, {}, 'asked'],
    ['has lost its line', 29_999, {}, 'admitted'],
    ['has lost its line for longer', 30_000, {}, 'asked'],
    ['is somebody else under the same ID', 0, { hostId: 'eve' }, 'asked'],
    ['asks without an account', 0, { hostId: null }, 'asked'],
    ['has been turned out by the server', 0, {}, 'asked'],
    ['has been declined on another device', 0, {}, 'asked'],
  ])('%s', async (what, away, fields, fate) => {
    const { host, socket, request, connect, told } = await startHost();
    await request('ana');
    await host.acceptConsent('ana');
    const before = await connect();
    await before.say({ type: 'view_only', on: true });
    if (what.includes('server')) socket.arrive('session:terminated', {});
    else if (what.includes('line')) before.peer.become('failed');
    else before.peer.channel('hid').close();
    sleepThrough(away);
    if (what.includes('declined')) {
      await request('tablet', { hostId: "ana's account" });
      host.declineConsent('tablet');
    }
    for (const slot of ['onConsentRequest', 'onSafetyCode'] as const) told(slot);

    await request('ana', fields);
    expect(told('onConsentRequest')).toHaveLength(fate === 'asked' ? 1 : 0);
    if (fate === 'asked') return;
    expect(told('onSafetyCode')).toMatchObject([{ viewerId: 'ana', code: expect.any(String) }]);
    const again = await connect();
    expect(await again.heard('posture_state')).toMatchObject([{ viewOnly: true }]);
  });

  test.each([
    ['is still coming up', 59_000, 'admitted'],
    ['failed on its way up', 29_999, 'admitted'],
    ['failed longer ago', 30_000, 'asked'],
    ['never came up', 29_999, 'admitted'],
    ['failed before a no on another device', 0, 'asked'],
    ['was coming up at a no on another device', 0, 'asked'],
  ])('and whose first connection %s', async (what, away, fate) => {
    const { host, request, told } = await startHost();
    await request('ana');
    await host.acceptConsent('ana');
    sleepThrough(20_000);
    if (what.startsWith('failed')) lastPeer().become('failed');
    if (what.startsWith('never')) sleepThrough(40_000);
    host.heartbeat();
    if (what.includes('a no')) {
      await request('tablet', { hostId: "ana's account" });
      host.declineConsent('tablet');
    }
    sleepThrough(away);
    for (const slot of ['onConsentRequest', 'onSafetyCode'] as const) told(slot);

    await request('ana');
    expect(told('onConsentRequest')).toHaveLength(fate === 'asked' ? 1 : 0);
    expect(told('onSafetyCode')).toHaveLength(fate === 'asked' ? 0 : 1);
  });
});

test('whoever was accepted and never came up is a stranger after ten minutes, however often they try', async () => {
  const { host, request, told } = await startHost();
  await request('ana');
  await host.acceptConsent('ana');
  for (let minute = 1; minute <= 10; minute += 1) {
    expect(told('onConsentRequest')).toHaveLength(minute === 1 ? 1 : 0);
    sleepThrough(59_000);
    if (minute % 2 === 1) lastPeer().become('failed');
    sleepThrough(1000);
    await request('ana');
  }
  expect(told('onConsentRequest')).toHaveLength(1);
});

describe('a connected viewer that asks again', () => {
  async function maskedByAna() {
    const run = await startHost();
    const ana = await run.enter('ana');
    await ana.say({ type: 'perm_level', level: 'no_files_clipboard' });
    run.host.sendBlackScreen(true);
    for (const slot of ['onViewerEvent', 'onViewersChanged', 'onStateChange'] as const)
      run.told(slot);
    run.sent('host:controlled');
    return { ...run, ana };
  }

  test('keeps its seat, its posture and the mask', async () => {
    const { host, ana, request, connect, told } = await maskedByAna();
    await request('ana');
    expect([ana.peer.isClosed, host.viewerCount()]).toEqual([true, 1]);
    const again = await connect();
    expect(await again.heard('posture_state')).toMatchObject([{ permLevel: 'no_files_clipboard' }]);
    expect([told('onViewerEvent'), told('onBlackScreen'), told('onConsentRequest')]).toEqual([
      [],
      [],
      [],
    ]);
    expect(await readSessionAudit()).toHaveLength(1);
  });

  test('comes in unasked also when its first try to come back failed', async () => {
    const { ana, request, told } = await maskedByAna();
    await request('ana');
    await pass(15_000);
    expect(ana.peer.isClosed).toBe(true);
    await request('ana');
    expect(told('onConsentRequest')).toEqual([]);
  });

  test('under another account is asked about, and is somebody else', async () => {
    const { host, ana, request, connect, told } = await maskedByAna();
    await request('ana', { hostId: 'eve', requesterEmail: 'eve@example.org' });
    expect(ana.peer.isClosed).toBe(false);
    await host.acceptConsent('ana');
    await connect();
    expect(told('onViewerEvent')).toMatchObject([
      { kind: 'left', requesterEmail: 'ana@example.org' },
      { kind: 'joined', requesterEmail: 'eve@example.org' },
    ]);
    expect((await readSessionAudit()).at(-1)).toMatchObject({ email: 'eve@example.org' });
  });

  test.each(['its offer is bad', 'the capture is refused', 'it fails', 'it never comes up'])(
    'has left when %s',
    async (how) => {
      const { host, request, sent, told } = await maskedByAna();
      if (how === 'the capture is refused') host.onEnsureStream(() => Promise.reject(NOT_ALLOWED));
      await request('ana', how === 'its offer is bad' ? { sdp: 'nonsense' } : {});
      if (how === 'it fails') lastPeer().become('failed');
      if (how === 'it never comes up') host.heartbeat(Date.now() + 60_000);
      await pass();
      expect(told('onViewersChanged')).toEqual([0]);
      expect(told('onStateChange')).toEqual([{ status: 'disconnected', peerId: null }]);
      expect(told('onBlackScreen')).toEqual([false]);
      expect(sent('host:controlled')).toEqual([{ active: false }]);
      // Whoever has no picture still waits for it.
      expect(told('onCaptureIdle').at(-1)).toBe(how !== 'the capture is refused');
      expect(peers.every(({ isClosed }) => isClosed)).toBe(true);
    },
  );
});
