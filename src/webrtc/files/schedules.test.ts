// A viewer and a phone host, both real down to the phone's disk, over a wire that does its worst.
// Every schedule follows from its number: to look at one, put that number alone in SEEDS.
import { CHANNEL_LOST } from '#/files/engine/errors';
import { FileTransferChannel } from '#/files/engine/FileTransferChannel';
import type { FileInvoke } from '#/files/engine/fileCommands';
import { HIGH_WATER_MARK, makeDrainSubscriber } from '#/files/engine/flow';
import type { FileTransferProgress } from '#/files/engine/progress';
import { appFolder } from '#/files/phone/appFolder';
import { createMobileFileInvoke } from '#/files/phone/MobileFileInvoke';
import { discardPartialsOf } from '#/files/phone/partialFiles';
import { diceOf } from '../../../tests/unit/diceOf';
import { FakeChannel } from '../../../tests/unit/FakeChannel';
import { holdClock } from '../../../tests/unit/holdClock';
import { CACHE, phoneDisk } from '../../../tests/unit/phoneDisk';
import { serveChannel } from '../channels/serveChannel';
import { ViewerFiles } from './ViewerFiles';

const SEEDS = Array.from({ length: 300 }, (_, index) => index + 1);
const SIZES = [0, 1, 65_536, 65_537, 300_000, 700_000, 1_200_000, 2_300_000];
const AN_HOUR_MS = 3_600_000;

let mockDiskDelay = () => 0;

jest.mock('#/files/phone/MobileFileInvoke', () => {
  const real = jest.requireActual('#/files/phone/MobileFileInvoke');
  return {
    createMobileFileInvoke(options: unknown) {
      const files = real.createMobileFileInvoke(options);
      const invoke: FileInvoke = async (command, args) => {
        await new Promise((resolve) => setTimeout(resolve, mockDiskDelay()));
        return files.invoke(command, args);
      };
      return { ...files, invoke };
    },
  };
});

const NOISE = (() => {
  const roll = diceOf(7);
  return new Uint8Array(Math.max(...SIZES)).map(() => roll(256));
})();

/** One end of a wire: messages leave in order, each after a delay of its own. */
class End extends FakeChannel {
  other: End = this;
  silentUntil = 0;
  isCut = false;
  hasSentEnd = false;
  readonly #waiting: (string | ArrayBuffer)[] = [];
  readonly #delay: () => number;

  constructor(delay: () => number) {
    super();
    this.#delay = delay;
  }

  override send(data: string | ArrayBuffer): void {
    this.hasSentEnd ||= typeof data === 'string' && JSON.parse(data).t === 'end';
    this.bufferedAmount += typeof data === 'string' ? data.length : data.byteLength;
    if (this.#waiting.push(data) === 1) setTimeout(() => this.#deliver(), this.#delay());
  }

  #deliver(): void {
    if (this.isCut) return;
    if (Date.now() < this.silentUntil) {
      setTimeout(() => this.#deliver(), this.silentUntil - Date.now());
      return;
    }
    const data = this.#waiting.shift() ?? '';
    if (this.#waiting.length > 0) setTimeout(() => this.#deliver(), this.#delay());
    this.bufferedAmount -= typeof data === 'string' ? data.length : data.byteLength;
    if (this.bufferedAmount <= this.bufferedAmountLowThreshold) this.emit('bufferedamountlow');
    this.other.emit('message', data);
  }
}

function connect(viewer: ViewerFiles, delay: () => number) {
  const [near, far] = [new End(delay), new End(delay)];
  near.other = far;
  far.other = near;
  const files = createMobileFileInvoke({ peerId: 'viewer' });
  const host = new FileTransferChannel({
    send: (data) => far.send(data),
    invoke: files.invoke,
    hostSide: true,
    bufferedAmount: () => far.bufferedAmount,
    onBufferedAmountLow: makeDrainSubscriber(far, HIGH_WATER_MARK),
  });
  serveChannel(far, {
    onString: (text) => host.onString(text),
    onBinary: (chunk) => host.onBinary(chunk),
    dispose: () => host.dispose(CHANNEL_LOST),
  });
  serveChannel(near, viewer.serve(near, 'host'));
  near.emit('open');
  return { near, far, host };
}

async function play(seed: number) {
  const roll = diceOf(seed);
  const pass = (milliseconds: number) => jest.advanceTimersByTimeAsync(milliseconds);
  const content = NOISE.subarray(0, SIZES[roll(SIZES.length)]);
  const isUpload = roll(2) === 0;
  const source = `${appFolder()}source.bin`;
  const diskMs = roll(4) === 0 ? 300 : 8;
  const wireDelay = () => roll(30);
  mockDiskDelay = () => roll(diskMs);
  phoneDisk.reset();
  phoneDisk.put(source, content);

  const viewer = new ViewerFiles();
  const lines: FileTransferProgress[] = [];
  viewer.progress.add((line) => void lines.push(line));
  let wire = connect(viewer, wireDelay);
  const wires = [wire];
  if (isUpload) void viewer.engine?.upload(source, 'copy.bin', content.length);
  else viewer.engine?.download(source, 'copy.bin');

  const steps: string[] = [];
  for (let count = roll(7); count > 0; count -= 1) {
    await pass(roll(Math.ceil(content.length / 8192) + 30));
    const side = roll(2) === 0 ? viewer.engine : wire.host;
    const chance = roll(20);
    if (chance < 9) {
      // The host may notice only when the viewer is long back.
      steps.push('cut');
      const { near, far } = wire;
      near.isCut = true;
      far.isCut = true;
      setTimeout(() => far.close(), roll(4) === 0 ? roll(2000) : 0);
      near.readyState = 'closing';
      await pass(roll(40));
      near.close();
      await pass(roll(2) === 0 ? 0 : roll(2000));
      if (roll(15) === 0 && viewer.cancelResume()) steps.push('cancel');
      wire = connect(viewer, wireDelay);
      wires.push(wire);
    } else if (chance < 15) {
      steps.push('pause');
      side?.pauseTransfer();
      setTimeout(() => side?.resumeTransfer(), roll(2) ? roll(300) : roll(200_000));
      if (roll(2) === 0) await pass(200_000);
    } else if (chance < 19) {
      const silenceMs = roll(2) === 0 ? roll(3000) : roll(100_000);
      steps.push(silenceMs > 10_000 ? 'long silence' : 'silence');
      (roll(2) === 0 ? wire.near : wire.far).silentUntil = Date.now() + silenceMs;
    } else {
      steps.push('cancel');
      side?.cancel();
    }
  }
  await pass(AN_HOUR_MS);
  // A pause outlasts a cut until its user ends it, and a host that was silent too long is asked anew.
  viewer.engine?.resumeTransfer();
  await pass(AN_HOUR_MS);
  if (lines.at(-1)?.resumePending) {
    wire.near.close();
    wire.far.close();
    wires.push(connect(viewer, wireDelay));
    await pass(AN_HOUR_MS);
  }

  await discardPartialsOf('viewer');
  const saved = phoneDisk.filesIn(appFolder()).filter((name) => name !== 'source.bin');
  const isWhole = (name: string) =>
    Buffer.compare(phoneDisk.bytes(appFolder() + name) ?? new Uint8Array(1), content) === 0;
  return {
    steps,
    isUpload,
    last: lines.at(-1),
    hasUploadedAll: wires.some(({ near }) => near.hasSentEnd),
    hasResumed: lines.some((line) => line.resumePending),
    saved: saved.length,
    broken: saved.filter((name) => !isWhole(name)),
    leftOver: phoneDisk.filesIn(CACHE),
    isBusy: viewer.engine?.busy || wires.some(({ host }) => host.busy) || jest.getTimerCount() > 0,
  };
}

holdClock();

test('every schedule ends with the same bytes, or with a stated end and no file', async () => {
  const tally = { resumedToTheEnd: 0, failed: 0, cancelled: 0 };
  for (const seed of SEEDS) {
    const run = await play(seed);
    const { status, error, resumePending } = run.last ?? {};
    // An uploader cannot take back what the host has saved, nor know of it when the "done" is lost.
    const mayBeSaved = status === 'completed' || run.hasUploadedAll;
    const faults = {
      hangs: run.isBusy || status === undefined || status === 'active' || resumePending === true,
      corrupts: run.broken.length > 0,
      losesTheFile: status === 'completed' && run.saved === 0,
      savesTwice: run.saved > 1,
      savesUnasked: run.saved > 0 && !mayBeSaved,
      failsUnexplained: status === 'failed' && !error,
      endsUnasked:
        status !== 'completed' && run.steps.every((step) => step === 'pause' || step === 'silence'),
      litters: run.leftOver.length > 0 || phoneDisk.openHandles > 0,
    };
    const found = Object.entries(faults).flatMap(([fault, isThere]) => (isThere ? [fault] : []));
    expect({ seed, ...run, found }).toEqual({ seed, ...run, found: [] });
    if (status === 'failed' || status === 'cancelled') tally[status] += 1;
    else if (run.hasResumed) tally.resumedToTheEnd += 1;
  }
  // The schedules must reach all three ends, or they would prove little.
  expect(Math.min(...Object.values(tally))).toBeGreaterThan(3);
}, 300_000);
