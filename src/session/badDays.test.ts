// A viewer's client and controls through days on which everything happens to the line.
// Every day follows from its number: to look at one, put that number alone in SEEDS.
import { asNumber, asObject, asText } from '#/common/json';
import { diceOf } from '../../tests/unit/diceOf';
import { FarSide } from '../../tests/unit/FarSide';
import { holdClock } from '../../tests/unit/holdClock';
import { HOST, startClient } from '../../tests/unit/startClient';
import { RemoteControls } from './input/RemoteControls';

const SEEDS = Array.from({ length: 500 }, (_, index) => index + 1);
const TEN_MINUTES_MS = 600_000;
/** So long the app waits for a computer that restarts. */
const HALF_AN_HOUR_MS = 1_800_000;

const pass = (milliseconds: number) => jest.advanceTimersByTimeAsync(milliseconds);

async function live(seed: number) {
  const roll = diceOf(seed);
  const near = await startClient();
  const far = new FarSide(near);
  const { client, socket, peers, statuses } = near;
  const person = (patienceMs: number) => ({ thinks: roll(patienceMs), agrees: roll(10) > 0 });
  far.onSite = roll(3) === 0 ? person(25_000) : null;
  far.administrator = roll(4) === 0 ? person(200_000) : null;
  far.delayMs = roll(3) === 0 ? roll(2000) : 20;
  far.takesNewRoads = roll(3) > 0;

  const reasons: string[] = [];
  const hasFailed = () => statuses.at(-1)?.status === 'failed';
  const wasUp = () => statuses.at(-2)?.status === 'connected';
  client.onConnectionRefused(() => void reasons.push('refused'));
  client.onApprovalRejected(() => void reasons.push('rejected'));
  socket.on('connection:error', () => {
    if (hasFailed() && !wasUp()) reasons.push('turned down');
  });

  const controls = new RemoteControls();
  controls.setClient(client);
  client.onStateChange.listen(({ status }) => controls.setStatus(status));
  client.onHidChannelState((open) => controls.setOpen(open));
  let actions = 0;
  const doneInTheDark = new Set<number>();
  const act = () => {
    actions += 1;
    if (peers.at(-1)?.connectionState !== 'connected') doneInTheDark.add(actions);
    if (roll(2) === 0) client.sendClipboard(`${actions}`);
    controls.forward({ kind: 'key_down', keyCode: actions });
    controls.forward({ kind: 'key_up', keyCode: actions });
  };

  const during = async (longestMs: number, end: () => void) => {
    await pass(roll(longestMs));
    act();
    end();
  };
  const happenings: Record<string, () => unknown> = {
    tunnel() {
      far.setPackets(false);
      far.setViewerLine(false);
      return during(20_000, () => {
        far.setViewerLine(true);
        far.setPackets(true);
      });
    },
    silence() {
      far.setPackets(false);
      return during(12_000, () => far.setPackets(true));
    },
    'signalling blinks'() {
      far.setViewerLine(false);
      return during(3000, () => far.setViewerLine(true));
    },
    'host blinks'() {
      far.setHostLine(false);
      return during(8000, () => far.setHostLine(true));
    },
    'other agent': () => far.changeAgent(roll(2) === 0),
    'other app'() {
      client.suspend();
      return during(roll(2) === 0 ? 500 : 30_000, () => client.resume());
    },
    async restart() {
      if (!client.sendReboot(false)) return;
      await pass(5000);
      far.setHostLine(false);
      far.setPackets(false);
      const isWatched = roll(2) === 0;
      if (!isWatched) client.suspend();
      await pass(roll(HALF_AN_HOUR_MS - 60_000));
      far.changeAgent(false);
      far.setPackets(true);
      client.resume();
      await pass(60_000);
    },
    async 'phone in a pocket'() {
      if (roll(3) > 0) return;
      const isCut = roll(3) > 0;
      client.suspend();
      if (isCut) far.setPackets(false);
      if (isCut) far.setViewerLine(false);
      await pass(roll(2 * HALF_AN_HOUR_MS));
      far.setViewerLine(true);
      far.setPackets(true);
      client.resume();
    },
    async 'long outage'() {
      if (roll(3) > 0) return;
      const setLine = (isUp: boolean) =>
        seed % 2 === 0 ? far.setHostLine(isUp) : far.setViewerLine(isUp);
      setLine(false);
      far.setPackets(false);
      await pass(TEN_MINUTES_MS);
      if (hasFailed()) reasons.push('given up');
      setLine(true);
      far.setPackets(true);
    },
  };
  const names = Object.keys(happenings);

  const began = Date.now();
  const steps: string[] = [];
  void client.requestConnection(HOST);
  for (let left = roll(9); left > 0; left -= 1) {
    await pass(roll(2) === 0 ? roll(1000) : roll(15_000));
    act();
    const name = names[roll(names.length)] ?? '';
    steps.push(`${(Date.now() - began) / 1000} s: ${name}`);
    await happenings[name]?.();
  }
  await pass(TEN_MINUTES_MS);
  far.look();

  const carriedOut = far.heard.flatMap((message) => {
    const { type, kind, keyCode, text } = asObject(message) ?? {};
    if (type === 'clipboard') return [Number(asText(text))];
    return kind === 'key_down' ? [asNumber(keyCode) ?? 0] : [];
  });
  const day = {
    steps,
    status: statuses.at(-1)?.status,
    reasons,
    carries: far.carries,
    carriedOut: carriedOut.length,
    carriedOutLate: carriedOut.filter((action) => doneInTheDark.has(action)),
  };
  client.disconnect();
  return day;
}

holdClock();

test('every day ends connected or says why not, and nothing done in the dark is done later', async () => {
  const ends: Record<string, number> = {};
  let carriedOut = 0;
  for (const seed of SEEDS) {
    const day = await live(seed);
    const isOver = day.status === 'failed' && day.reasons.length > 0;
    const faults = {
      hangsOrGivesUp: day.status !== 'connected' && !isOver,
      saysWhatIsNotSo: day.carries !== (day.status === 'connected'),
      doesThingsLate: day.carriedOutLate.length > 0,
    };
    const found = Object.entries(faults).flatMap(([fault, isThere]) => (isThere ? [fault] : []));
    expect({ seed, ...day, found }).toEqual({ seed, ...day, found: [] });
    const end = day.reasons[0] ?? 'connected';
    ends[end] = (ends[end] ?? 0) + 1;
    carriedOut += day.carriedOut;
  }
  // The days must reach each end, and the host hear something, or they would prove little.
  expect(Object.keys(ends).sort()).toEqual([
    'connected',
    'given up',
    'refused',
    'rejected',
    'turned down',
  ]);
  expect(carriedOut).toBeGreaterThan(SEEDS.length);
});
