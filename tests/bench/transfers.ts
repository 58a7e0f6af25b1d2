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
import type { Figure } from './Figure.ts';

const HOME = 'C:\\Users\\Robin\\';
const SIZES = { small: 10 * MiB, timed: 100 * MiB, large: 1024 * MiB };
const ROUNDS = 3;
const FRAMES_A_SECOND = 10;
const MEMORY_LOOK_MS = 500;

type Run = { milliseconds: number; longestTask: number; framesASecond: number };

const median = (values: number[]) =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

/** Watches the next transfer from its first line to its last. */
async function watch(page: Page, start: () => Promise<void>): Promise<Run> {
  const client = await sessionClient(page);
  const watching = await client.evaluateHandle((session) => {
    let startedAt = 0;
    let longestTask = 0;
    let frames = 0;
    const tasks = new PerformanceObserver((list) => {
      for (const { startTime, duration } of list.getEntries()) {
        if (startTime > startedAt) longestTask = Math.max(longestTask, duration);
      }
    });
    const picture = ImageBitmapRenderingContext.prototype;
    const { transferFromImageBitmap } = picture;
    picture.transferFromImageBitmap = function (bitmap) {
      transferFromImageBitmap.call(this, bitmap);
      if (startedAt) frames += 1;
    };
    const run = new Promise<Run>((resolve, reject) => {
      const stop = session.onFileTransferProgress(({ status }) => {
        if (!startedAt) tasks.observe({ type: 'longtask' });
        startedAt ||= performance.now();
        if (status === 'active') return;
        stop();
        tasks.disconnect();
        picture.transferFromImageBitmap = transferFromImageBitmap;
        const milliseconds = performance.now() - startedAt;
        if (status !== 'completed') reject(new Error(`The transfer ended as ${status}.`));
        resolve({ milliseconds, longestTask, framesASecond: (1000 * frames) / milliseconds });
      });
    });
    return { run };
  });
  await start();
  return watching.evaluate(({ run }) => run);
}

/** The most that all processes of the browser hold while something happens, garbage aside, in MiB. */
async function peakMemory(browser: CDPSession, page: CDPSession, happen: Promise<unknown>) {
  let peak = 0;
  for (let isOver = false; !isOver; ) {
    await page.send('HeapProfiler.collectGarbage');
    const { processInfo } = await browser.send('SystemInfo.getProcessInfo');
    const ids = processInfo.map(({ id }) => id).join(',');
    const sizes = execFileSync('ps', ['-o', 'rss=', '-p', ids], { encoding: 'utf8' }).split('\n');
    peak = Math.max(peak, sizes.reduce((sum, size) => sum + Number(size), 0) / 1024);
    const nextLook = new Promise<boolean>((look) => setTimeout(look, MEMORY_LOOK_MS, false));
    isOver = await Promise.race([happen.then(() => true), nextLook]);
  }
  return peak;
}

export async function measureTransfers(executablePath: string): Promise<Figure[]> {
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
    const signedIn = await page.request.post('/api/auth/login', {
      data: { email: TECHNICIAN, password: PASSWORD },
    });
    const { accessToken: token } = await signedIn.json();
    const ofBrowser = await phone.browser()?.newBrowserCDPSession();
    const ofPage = await phone.newCDPSession(page);
    if (!ofBrowser) throw new Error('This browser does not tell of its processes.');

    const figures: Figure[] = [];
    for (const way of ['download', 'upload']) {
      const move = (name: keyof typeof SIZES) =>
        watch(page, () =>
          way === 'download'
            ? download(page, `${name}.bin`)
            : send(page, join(folder, `own-${name}.bin`)),
        );
      const runs: Run[] = [];
      const bare: number[] = [];
      for (let round = 0; round < ROUNDS; round += 1) {
        runs.push(await move('timed'));
        const asked = { token, viewerId: 'v-bare', hostId: COMPUTER_ID };
        const viewer = await page.evaluateHandle(connectBare, asked);
        const path = way === 'download' ? `${HOME}timed.bin` : undefined;
        bare.push(await viewer.evaluate(transferBare, { size: SIZES.timed, path }));
      }
      const small = await peakMemory(ofBrowser, ofPage, move('small'));
      const large = await peakMemory(ofBrowser, ofPage, move('large'));
      const rateOf = (times: number[]) => SIZES.timed / MiB / (median(times) / 1000);
      figures.push(
        {
          what: `${way}, 100 MiB`,
          measured: rateOf(runs.map(({ milliseconds }) => milliseconds)),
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
          measured: median(runs.map(({ framesASecond }) => framesASecond)),
          unit: 'frames/s',
          aim: `the ${FRAMES_A_SECOND} that are sent`,
        },
        {
          what: `${way}, more memory for 1 GiB than for 10 MiB`,
          measured: large - small,
          unit: 'MiB',
          aim: 'under 50',
        },
      );
    }
    return figures;
  } finally {
    await Promise.all([phone.close(), lab.stop()]);
    await rm(folder, { recursive: true, force: true });
  }
}
