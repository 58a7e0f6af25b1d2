// Files down and up through the Files sheet: their rate beside a bare channel to the same computer,
// what they cost the picture and the screen, and whether a large one needs more memory than a small.
import { execFileSync } from 'node:child_process';
import { mkdtemp, rm, truncate, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type CDPSession, chromium, type Page } from '@playwright/test';
import { startLab } from '../../lab/Lab.ts';
import { COMPUTER_ID, PASSWORD, TECHNICIAN } from '../../lab/service/seed.ts';
import { openSession, press } from '../journeys/session.ts';
import { sessionClient } from '../journeys/sessionClient.ts';
import { download, MiB, send } from '../journeys/transfers.ts';
import { transferBare } from './bareTransfer.ts';
import { connectBare } from './bareViewer.ts';
import { type Figure, median } from './Figure.ts';

const HOME = 'C:\\Users\\Robin\\';
/**
 * The keys are also the file names: small.bin lies on the computer, own-small.bin on the phone's
 * side.
 */
const SIZES = { small: 10 * MiB, timed: 50 * MiB, large: 1024 * MiB };
const ROUNDS = 3;
const FRAMES_A_SECOND = 10;
const MEMORY_LOOK_MS = 500;
/**
 * Within this limit 1024 MiB needs a rate of 10.24 MiB/s. A slower transfer is cancelled, and its
 * figures rest on the bytes it did move.
 */
const LONGEST_TRANSFER_MS = 100_000;

type Way = 'download' | 'upload';
/**
 * bytes is what was really moved, which may be less than the size of the file.
 */
type Run = { bytes: number; milliseconds: number; longestTask: number; framesASecond: number };

/** Watches the next transfer from its first line to its last, and cancels one that takes too long. */
async function watch(page: Page, start: () => Promise<void>): Promise<Run> {
  const client = await sessionClient(page);
  // Everything that watches is set up in the page before start() is called, so the first line of
  // progress isn't missed.
  const watching = await client.evaluateHandle((session, longestMs) => {
    let startedAt = 0;
    let longestTask = 0;
    let frames = 0;
    const tasks = new PerformanceObserver((list) => {
      for (const { startTime, duration } of list.getEntries()) {
        // A task already under way at the first line is reported once it ends; its earlier start
        // keeps it out.
        if (startTime > startedAt) longestTask = Math.max(longestTask, duration);
      }
    });
    // Frames are counted by wrapping the method that puts a bitmap on a canvas. The wrapper is on
    // the prototype, so it also catches contexts that existed before, and it must be a plain
    // function to pass on its own this.
    const picture = ImageBitmapRenderingContext.prototype;
    const { transferFromImageBitmap } = picture;
    picture.transferFromImageBitmap = function (bitmap) {
      transferFromImageBitmap.call(this, bitmap);
      if (startedAt) frames += 1;
    };
    const limit = setTimeout(() => session.getFileTransfer()?.cancel(), longestMs);
    const run = new Promise<Run>((resolve, reject) => {
      const stop = session.onFileTransferProgress(({ status, error, bytesTransferred: bytes }) => {
        if (!startedAt) tasks.observe({ type: 'longtask' });
        // Set by the first line alone: later ones find a value that isn't 0. Frames count from
        // this moment too.
        startedAt ||= performance.now();
        // Whatever status isn't active ends the watch, so a cancelled transfer still yields a run
        // and only a failed one rejects.
        if (status === 'active') return;
        stop();
        clearTimeout(limit);
        tasks.disconnect();
        // Put back before the next watch, or wrappers would pile up and go on running during the
        // bare transfer.
        picture.transferFromImageBitmap = transferFromImageBitmap;
        const milliseconds = performance.now() - startedAt;
        // After a rejection the resolve below has no effect, since a promise settles once.
        // Otherwise 30 frames in 3000 ms give 10 frames a second.
        if (status === 'failed') reject(new Error(`The transfer failed: ${error}`));
        resolve({
          bytes,
          milliseconds,
          longestTask,
          framesASecond: (1000 * frames) / milliseconds,
        });
      });
    });
    // The promise is wrapped in an object because evaluateHandle would wait for a bare one, and
    // start() would then never be reached. The evaluate at the end does wait for it.
    return { run };
  }, LONGEST_TRANSFER_MS);
  await start();
  return watching.evaluate(({ run }) => run);
}

/** The most that all processes of the browser hold while something happens, garbage aside, in MiB. */
async function peakMemory(browser: CDPSession, page: CDPSession, happen: Promise<unknown>) {
  let peak = 0;
  for (let isOver = false; !isOver; ) {
    // Collected before each look, so that the sizes show what is still held and not what merely
    // awaits collection.
    await page.send('HeapProfiler.collectGarbage');
    const { processInfo } = await browser.send('SystemInfo.getProcessInfo');
    const ids = processInfo.map(({ id }) => id).join(',');
    // "rss=" prints sizes in KiB without a heading. The empty text after the last line break
    // counts as 0, and dividing the sum by 1024 gives MiB.
    const sizes = execFileSync('ps', ['-o', 'rss=', '-p', ids], { encoding: 'utf8' }).split('\n');
    peak = Math.max(peak, sizes.reduce((sum, size) => sum + Number(size), 0) / 1024);
    const nextLook = new Promise<boolean>((look) => setTimeout(look, MEMORY_LOOK_MS, false));
    // The loop ends when the happening wins the race against the 500 ms timer, so even a very
    // short one gets one look. If it fails, the race rejects and the error reaches the caller.
    isOver = await Promise.race([happen.then(() => true), nextLook]);
  }
  return peak;
}

type Measure = (
  page: Page,
  way: Way,
  move: (file: keyof typeof SIZES) => Promise<Run>,
) => Promise<Figure[]>;

/** Opens the Files sheet of a session, and measures each way in turn. */
async function measureBothWays(executablePath: string, measure: Measure): Promise<Figure[]> {
  const folder = await mkdtemp(join(tmpdir(), 'transfers-'));
  const lab = await startLab({ appFolder: 'dist/account/web', computer: true });
  // A context without a profile would keep the phone's disk in memory.
  const phone = await chromium.launchPersistentContext(join(folder, 'profile'), {
    executablePath,
    baseURL: lab.url,
    viewport: { width: 412, height: 900 },
    locale: 'en-US',
  });
  try {
    for (const [name, size] of Object.entries(SIZES)) {
      await lab.computer?.order({ name: 'putFile', path: `${HOME}${name}.bin`, content: size });
      await writeFile(join(folder, `own-${name}.bin`), '');
      // Lengthening an empty file fills it with zeros, without passing 1024 MiB through this
      // process. The file has to exist first.
      await truncate(join(folder, `own-${name}.bin`), size);
    }
    const page = await phone.newPage();
    // Saved in a chosen folder, each file would also be copied to the browser's own downloads.
    await page.addInitScript(
      'window.tresolva = { ...window.tresolva, moods: { FolderPicker: { mood: "refuses" } } }',
    );
    await openSession(page, 'nothing');
    await lab.computer?.change({ stillFramesASecond: FRAMES_A_SECOND });
    await press(page, 'More');
    await press(page, 'Files');
    const figures: Figure[] = [];
    for (const way of ['download', 'upload'] as const) {
      const start = (name: string) =>
        way === 'download'
          ? download(page, `${name}.bin`)
          : send(page, join(folder, `own-${name}.bin`));
      // The transfer is passed as a function, not started here, so that watch() can get ready
      // before it begins.
      figures.push(...(await measure(page, way, (name) => watch(page, () => start(name)))));
    }
    return figures;
  } finally {
    // The browser must have let go of its profile before the folder that holds it is removed.
    await Promise.all([phone.close(), lab.stop()]);
    await rm(folder, { recursive: true, force: true });
  }
}

export const measureTransfers = (executablePath: string) =>
  measureBothWays(executablePath, async (page, way, move) => {
    const signedIn = await page.request.post('/api/auth/login', {
      data: { email: TECHNICIAN, password: PASSWORD },
    });
    const { accessToken: token } = await signedIn.json();
    const runs: Run[] = [];
    const bare: Omit<Run, 'longestTask'>[] = [];
    // App and bare channel take turns, so a change in the machine's pace falls on both.
    for (let round = 0; round < ROUNDS; round += 1) {
      runs.push(await move('timed'));
      // connectBare runs inside the page, so what it needs from here must travel as this argument.
      const asked = { token, viewerId: 'v-bare', hostId: COMPUTER_ID };
      const viewer = await page.evaluateHandle(connectBare, asked);
      // A path is given for a download alone; for an upload it stays undefined, and the size is
      // given both ways.
      const path = way === 'download' ? `${HOME}timed.bin` : undefined;
      const size = SIZES.timed;
      bare.push({ bytes: size, ...(await viewer.evaluate(transferBare, { size, path })) });
    }
    // 50 MiB in 2500 ms is 20 MiB/s. Each run is divided by its own bytes, so one cut short still
    // gives a true rate.
    const rateOf = (all: typeof bare) =>
      median(all.map(({ bytes, milliseconds }) => bytes / MiB / (milliseconds / 1000)));
    const framesOf = (all: typeof bare) => median(all.map(({ framesASecond }) => framesASecond));
    return [
      {
        what: `${way}, ${SIZES.timed / MiB} MiB`,
        measured: rateOf(runs),
        bare: rateOf(bare),
        unit: 'MiB/s',
        aim: '× 0.9',
      },
      {
        what: `${way}, longest task over 50 ms`,
        measured: Math.max(...runs.map(({ longestTask }) => longestTask)),
        unit: 'ms',
        aim: 'none',
      },
      {
        what: `${way}, the picture meanwhile`,
        measured: framesOf(runs),
        bare: framesOf(bare),
        unit: 'frames/s',
        aim: `the ${FRAMES_A_SECOND} that are sent`,
      },
    ];
  });

export const measureTransferMemory = (executablePath: string) =>
  measureBothWays(executablePath, async (page, way, move) => {
    // Process details are asked of the browser as a whole, garbage collection of the one page,
    // hence two sessions.
    const ofBrowser = await page.context().browser()?.newBrowserCDPSession();
    const ofPage = await page.context().newCDPSession(page);
    if (!ofBrowser) throw new Error('This browser does not tell of its processes.');
    const small = await peakMemory(ofBrowser, ofPage, move('small'));
    // Kept in a variable because its result is needed once the peak is known; awaiting it again
    // doesn't start a second transfer.
    const moving = move('large');
    const large = await peakMemory(ofBrowser, ofPage, moving);
    const moved = Math.round((await moving).bytes / MiB);
    const what = `${way}, more memory for ${moved} MiB than for 10 MiB`;
    // The small transfer is the baseline: peaks of 900 and 940 MiB give 40, whatever the browser
    // holds by itself.
    return [{ what, measured: large - small, unit: 'MiB', aim: 'under 50, for 1024 MiB' }];
  });
