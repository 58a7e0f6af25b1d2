// Everything that can happen to a shared phone, in random orders that repeat: viewers who ask, hold back,
// come, leave and come back under other names; its user's hands; what Android does to the capture.
import { setApiToken } from '#/api/apiClient';
import { asObject } from '#/common/json';
import { setAppActive } from '../../tests/unit/appState';
import { diceOf } from '../../tests/unit/diceOf';
import { FakeService, jwt } from '../../tests/unit/FakeService';
import { holdClock } from '../../tests/unit/holdClock';
import { type NativePeer, viewerOffer } from '../../tests/unit/native/NativePeer';
import { capture, resetCapture } from '../../tests/unit/native/nativeCapture';
import { keyStore } from '../../tests/unit/native/nativeDevice';
import { peers } from '../../tests/unit/native/nativeWebRtc';
import '../../tests/unit/ownModules';
import { FakeSocket } from '../../tests/unit/startClient';
import { HostController } from './controller/HostController';

jest.mock('#/platform/device/appState', () => jest.requireActual('../../tests/unit/appState'));

const sockets: FakeSocket[] = [];
const mockOpenSocket = () => sockets[sockets.push(new FakeSocket()) - 1];
jest.mock('socket.io-client', () => ({ io: () => mockOpenSocket() }));

holdClock();

const pass = (milliseconds = 0) => jest.advanceTimersByTimeAsync(milliseconds);

/** By whose yes somebody may be in. "either" is the user's or the switch's: which one depends on seconds. */
type Yes = 'user' | 'password' | 'switch' | 'either';
type Person = { viewerId: string; account: string; yes: Yes | null; lostLineAt: number };
type Offer = {
  sdp: string;
  person: Person;
  /** Its viewer has asked anew, or a no was said to it. */
  isOver: boolean;
  /** The user has refused to show the screen, and may have done so by mistake. */
  isInDoubt: boolean;
};

async function startPhone() {
  sockets.length = 0;
  peers.length = 0;
  resetCapture();
  setAppActive(true);
  keyStore.set('zqr_app_settings_v1', JSON.stringify({ captureHintDismissed: true }));
  const service = new FakeService();
  service.on('POST /turn/config', { status: 503 });
  service.on('POST /machines/register', { status: 204 });
  service.on('POST /sessions/consent', { status: 204 });
  const accessToken = jwt({ sub: 'robin', exp: Math.floor(Date.now() / 1000) + 360_000 });
  setApiToken(accessToken);
  const settings = {
    accessToken,
    stationMode: false,
    guest: undefined,
    autoAccept: false,
    imeAutoSwitch: false,
  };
  const controller = new HostController(settings);
  void controller.commands.start('Phone');
  await pass(100);
  const [socket] = sockets;
  if (!socket) throw new Error('The phone has opened no line');
  socket.goUp();
  socket.arrive('client:registered', {});
  await pass(100);
  return { controller, settings, socket };
}

/** Gives how many viewers came in. */
async function playOrder(seed: number): Promise<number> {
  const phone = await startPhone();
  return playOn(phone, seed).finally(() => phone.controller.commands.stop());
}

async function playOn(
  phone: Awaited<ReturnType<typeof startPhone>>,
  seed: number,
): Promise<number> {
  const { controller, settings, socket } = phone;
  const roll = diceOf(seed);
  const pick = <Item>(items: readonly Item[]) => items[roll(items.length)];
  const { commands, latest } = controller;
  const people: Person[] = [];
  const offers: Offer[] = [];
  const cameUp = new Set<NativePeer>();
  const faults: string[] = [];
  let isAway = false;
  let hasRefused = false;
  let autoAccept = false;
  let joins = 0;

  // Android's question covers the app, and is seen by nobody who is in another one.
  const question: { answer?: (agrees: boolean) => void } = {};
  capture.screenConsent = async () => {
    if (isAway) {
      faults.push('asked for the screen from behind other apps');
      return false;
    }
    setAppActive(false);
    const agrees = await new Promise<boolean>((resolve) => {
      question.answer = resolve;
    });
    question.answer = undefined;
    hasRefused = !agrees;
    setTimeout(() => setAppActive(!isAway), 50);
    return agrees;
  };

  const living = () => peers.filter((peer) => !peer.isClosed);
  const offerOf = (peer: NativePeer) => offers.find(({ sdp }) => sdp === peer.remote?.sdp);
  const isShown = ({ viewerId, account }: Person) =>
    latest().viewers.some((one) => one.viewerId === viewerId && one.label === account);
  const isAskedAbout = ({ viewerId, account }: Person) =>
    latest().pendingConsents.some(
      (one) => one.viewerId === viewerId && one.requesterEmail === account,
    );
  const isSharing = () => latest().status !== 'idle';
  const peerFor = ({ sdp }: Offer) => peers.find((peer) => peer.remote?.sdp === sdp);
  /** Those whom the user let in, and who have no peer yet. */
  const waiting = () =>
    offers.filter((one) => one.person.yes === 'user' && !one.isOver && !peerFor(one));
  const inDoubt = () => offers.filter((one) => one.isInDoubt && !one.isOver);
  /** Whoever was refused the screen before gets no share in the next one's. */
  const endDoubts = (next: Person) => {
    for (const one of inDoubt()) if (one.person !== next) one.isOver = true;
  };
  /** Once there is a picture, the rules hold for them as for anybody who comes. */
  const settleDoubts = () => {
    for (const one of inDoubt()) {
      one.isInDoubt = false;
      if (autoAccept) one.person.yes ??= 'switch';
    }
  };
  /** They were let in, and are on the way, there, or gone for a moment. */
  const needsNoYes = (person: Person) => {
    const last = offers.findLast((one) => one.person === person);
    if (!last || person.yes !== 'user' || last.isOver || last.isInDoubt) return false;
    return !peerFor(last)?.isClosed || Date.now() - person.lostLineAt < 29_000;
  };
  const sayNo = (isMeant: (person: Person) => boolean) => {
    for (const person of people) {
      if (!isMeant(person) || isShown(person)) continue;
      person.yes = null;
      for (const offer of offers) if (offer.person === person) offer.isOver = true;
    }
  };

  function ask(): void {
    if (!socket.connected) return;
    const account = pick(['ada', 'bob', 'eve']) ?? '';
    const viewerId = roll(8) === 0 ? 'ada-1' : `${account}-${1 + roll(2)}`;
    const unattended = roll(5) === 0;
    const sdp = viewerOffer({ speaks: roll(3) === 0 });
    let person = people.find((one) => one.viewerId === viewerId && one.account === account);
    if (!person) {
      person = { viewerId, account, yes: null, lostLineAt: Number.NEGATIVE_INFINITY };
      people.push(person);
    }
    const isWelcome = needsNoYes(person);
    for (const one of offers) if (one.person.viewerId === viewerId) one.isOver = true;
    offers.push({ sdp, person, isOver: false, isInDoubt: false });
    const fields = { viewerId, hostId: account, requesterEmail: account, unattended, sdp };
    socket.sent.length = 0;
    socket.arrive('connection:request', fields);
    // Where too many ask, some are refused unasked.
    const isRefused = socket.sent.some(
      ([event, answer]) =>
        event === 'connection:response' && asObject(answer)?.viewerId === viewerId,
    );
    const isLetIn = !isAskedAbout(person) && !isRefused;
    if (isWelcome) expect({ person, isLetIn }).toMatchObject({ isLetIn: true });
    if (isLetIn) endDoubts(person);
    if (!isLetIn) person.yes = null;
    else if (unattended) person.yes = 'password';
    else if (autoAccept) person.yes = person.yes === null ? 'switch' : 'either';
  }

  function accept(): void {
    const [question] = latest().pendingConsents;
    const person = people.find((one) => isAskedAbout(one) && one.viewerId === question?.viewerId);
    if (!question || !person) return;
    // A question may show for a moment longer than it can be answered.
    if (Date.now() < question.expiresAt) {
      person.yes = 'user';
      endDoubts(person);
    }
    commands.acceptConsent(question.viewerId, question.seq);
  }

  function decline(): void {
    const [question] = latest().pendingConsents;
    if (!question) return;
    const { viewerId, seq, requesterEmail } = question;
    sayNo((one) => one.viewerId === viewerId || one.account === requesterEmail);
    commands.declineConsent(viewerId, seq);
  }

  /** A no takes back every yes, but to who is in. */
  async function answerForScreen(agrees: boolean): Promise<void> {
    if (!question.answer) return;
    const isSwitching = latest().shareMode === 'camera';
    for (const one of agrees || isSwitching ? [] : offers) {
      const { person } = one;
      if (one.isOver || !person.yes || isShown(person)) continue;
      if (one.isInDoubt || peerFor(one)) one.isOver = true;
      one.isInDoubt = true;
      if (person.yes !== 'password') person.yes = null;
    }
    const isDecisive = !agrees || inDoubt().length > 0;
    if (agrees) settleDoubts();
    question.answer(agrees);
    // The app has heard of it before anybody can tap on what the question covered.
    if (isDecisive) await pass();
  }

  function flipSwitch(): void {
    autoAccept = !autoAccept;
    if (!autoAccept) sayNo(({ yes }) => yes === 'switch');
    controller.follow({ ...settings, autoAccept });
  }

  /** The server ends all that goes on. */
  function terminate(): void {
    if (!socket.connected) return;
    socket.arrive('session:terminated', {});
    sayNo(() => true);
  }

  function comeUp(): void {
    const peer = pick(living().filter((one) => one.local && !cameUp.has(one)));
    if (!peer) return;
    cameUp.add(peer);
    peer.connect();
    if (!peer.isClosed) peer.openChannel('hid');
    joins += 1;
  }

  function loseLine(): void {
    const peer = pick(living());
    const person = peer && offerOf(peer)?.person;
    if (person) person.lostLineAt = Date.now();
    peer?.become('failed');
  }

  async function leaveApp(): Promise<void> {
    // Whatever the app does at one go has been done by then.
    await pass();
    if (question.answer) return;
    isAway = true;
    setAppActive(false);
    // Then the phone locks, too.
    if (roll(2) === 0) capture.tracks.at(-1)?.end();
  }

  async function comeBack(): Promise<void> {
    if (!isAway) return;
    await pass(1500);
    isAway = false;
    setAppActive(true);
    await pass();
    const isAsked = question.answer !== undefined;
    expect({ isAsked, waiting: waiting() }).toMatchObject(isAsked ? {} : { waiting: [] });
  }

  async function switchSource(): Promise<void> {
    if (isAway) return;
    const mode = pick(['camera', 'screen'] as const) ?? 'screen';
    if (mode === 'camera' && latest().shareMode === 'screen') settleDoubts();
    commands.switchShareMode(mode);
    await pass(100);
  }

  const events: [weight: number, event: () => unknown][] = [
    [20, ask],
    [12, accept],
    [5, decline],
    [3, flipSwitch],
    [16, comeUp],
    [4, loseLine],
    [8, () => answerForScreen(true)],
    [2, () => answerForScreen(false)],
    [2, () => capture.tracks.at(-1)?.end()],
    [1, () => latest().isScreenLost && !isAway && commands.showScreenAgain()],
    [1, switchSource],
    [4, leaveApp],
    [6, comeBack],
    [1, () => socket.connected && socket.goDown('transport close')],
    [4, () => !socket.connected && socket.goUp()],
    [1, terminate],
    [4, () => pass(pick([500, 3000, 12_000, 31_000]))],
  ];
  const lots = events.flatMap(([weight, event]) => Array.from({ length: weight }, () => event));

  function check(): void {
    for (const peer of living()) {
      const { person, isOver } = offerOf(peer) ?? {};
      const isSeen = person !== undefined && isShown(person);
      expect({ person, isOver: isOver && !isSeen }).toMatchObject({
        person: { yes: expect.any(String) },
        isOver: false,
      });
      const isHeard = peer.line('audio')?.track && peer.line('audio')?.isPlayed;
      const isUsed = cameUp.has(peer) || peer.line('video')?.isSending || isHeard;
      if (isUsed) expect({ person, isSeen }).toMatchObject({ isSeen: true });
    }
    expect(faults).toEqual([]);
    // Who waits for the phone's user is told of there, by Android's question or by the app.
    if (waiting().length > 0 && !question.answer)
      expect({ waiting: waiting(), ...latest() }).toMatchObject({ isScreenLost: true });
    // The service of the last capture, alive or not, is all that keeps an app awake that isn't in front.
    const isHeld = capture.tracks.some((track) => !track.isReleased);
    if (isAway && !hasRefused) expect({ isHeld, isAway }).toMatchObject({ isHeld: true });
  }

  for (let step = 0; step < 80 && isSharing(); step += 1) {
    await pick(lots)?.();
    if (roll(3) > 0) {
      await pass(100);
      if (isSharing()) check();
    } else {
      for (let turn = roll(25); turn > 0; turn -= 1) await Promise.resolve();
    }
  }

  // A refusal may just have ended the sharing, which takes a moment.
  await pass(500);
  if (isSharing()) {
    // Its user comes back and allows what is asked: then everybody whom they let in gets in.
    if (!socket.connected) socket.goUp();
    await comeBack();
    for (let turn = 0; turn < 4; turn += 1) {
      await pass(1100);
      if (latest().isScreenLost) commands.showScreenAgain();
      await pass();
      question.answer?.(true);
      await pass(100);
    }
    expect(waiting()).toEqual([]);
  }
  void commands.stop();
  await pass(2500);
  question.answer?.(true);
  await pass(100);
  expect({
    peers: living().length,
    tracks: capture.tracks.filter((track) => !track.isReleased).length,
    streams: capture.streams.size,
    shown: latest().viewers,
    questions: latest().pendingConsents,
  }).toEqual({ peers: 0, tracks: 0, streams: 0, shown: [], questions: [] });
  return joins;
}

test('nobody is in unseen or after a no, whoever was let in gets in, and after Stop nothing lives', async () => {
  let joins = 0;
  for (let seed = 1; seed <= 200; seed += 1) {
    joins += await playOrder(seed).catch((failure) => {
      throw new Error(`Order ${seed}: ${failure.message}`, { cause: failure });
    });
  }
  // Orders in which nobody got in would prove nothing.
  expect(joins).toBeGreaterThan(600);
}, 300_000);
