// How soon a remote computer shows, how long a small message takes there and back, and whether its
// picture keeps up, each beside the same on a page that has no app around it.
import { execFileSync } from 'node:child_process';
import { type Browser, chromium, type Page } from '@playwright/test';
import { type Lab, startLab } from '../../lab/Lab.ts';
import { COMPUTER_ID, PASSWORD, TECHNICIAN } from '../../lab/service/seed.ts';
import { openSession } from '../journeys/session.ts';
import { sessionClient } from '../journeys/sessionClient.ts';
import { type Asked, connectBare } from './bareViewer.ts';
import { type Figure, median } from './Figure.ts';

const CONNECTIONS = 9;
const MESSAGE_ROUNDS = 100;
const MESSAGES_A_ROUND = 25;
const FRAMES_A_SECOND = 30;
const SHOWN_SECONDS = 20;
/** Ten minutes' worth of frames, sent four times as fast. */
const MANY_FRAMES = 10 * 60 * FRAMES_A_SECOND;
const FAST = 4 * FRAMES_A_SECOND;
/** A busy machine doesn't send them as fast: it gets this much time, and says how many there were. */
const LONGEST_SHOW_MS = 200_000;
const MEMORY_LOOKS = 8;
const SCREEN = { viewport: { width: 1180, height: 820 }, locale: 'en-US' };

type Marks = { knockedAt: number; pictureAt: number; frames: number[]; shown: number };

/** Notes when the page knocks at the signalling server, which frames arrive and how many it shows. */
async function watchPictures(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const marks: Marks = { knockedAt: 0, pictureAt: 0, frames: [], shown: 0 };
    Object.assign(window, { marks });
    window.WebSocket = class extends WebSocket {
      constructor(url: string | URL, protocols?: string | string[]) {
        super(url, protocols);
        Object.assign(marks, { knockedAt: performance.now(), pictureAt: 0 });
      }
    };
    const { createDataChannel } = RTCPeerConnection.prototype;
    RTCPeerConnection.prototype.createDataChannel = function (label, options) {
      const channel = createDataChannel.call(this, label, options);
      if (label === 'video') {
        channel.addEventListener('message', ({ data }) =>
          marks.frames.push(new DataView(data).getUint32(0, true)),
        );
      }
      return channel;
    };
    const { transferFromImageBitmap } = ImageBitmapRenderingContext.prototype;
    ImageBitmapRenderingContext.prototype.transferFromImageBitmap = function (bitmap) {
      transferFromImageBitmap.call(this, bitmap);
      marks.pictureAt ||= performance.now();
      marks.shown += 1;
    };
  });
}

const marksOf = (page: Page) => page.evaluate<Marks>('marks');

const quit = (page: Page) => page.getByRole('button', { name: 'Quit' }).click();

/** Gives how long it took from the first knock at the server to the picture. */
async function connectApp(page: Page): Promise<number> {
  await page.getByRole('button', { name: /^Lab computer/ }).click();
  await page.waitForFunction('marks.pictureAt > 0');
  const { knockedAt, pictureAt } = await marksOf(page);
  return pictureAt - knockedAt;
}

/** Connects the app and the bare viewer in turn. */
async function measureFirstPicture(page: Page, asked: Asked): Promise<Figure> {
  const app: number[] = [];
  const bare: number[] = [];
  for (let round = 0; round < CONNECTIONS; round += 1) {
    app.push(await connectApp(page));
    await quit(page);

    const viewer = await page.evaluateHandle(connectBare, asked);
    bare.push(await viewer.evaluate(({ pictureAfterMs }) => pictureAfterMs));
    await viewer.evaluate(({ leave }) => leave());
  }
  return {
    what: 'from connecting to the first picture',
    measured: median(app),
    bare: median(bare),
    unit: 'ms',
  };
}

/** Asks the same question through the app's client and on a plain channel, in turn. A page's clock is
 * too coarse for a single answer, so each takes the time of several. */
async function measureRoundTrip(page: Page, asked: Asked): Promise<Figure> {
  const client = await sessionClient(page);
  const viewer = await page.evaluateHandle(connectBare, asked);
  const times = await page.evaluate(
    async ([client, { hid, leave }, rounds, messages]) => {
      const timeOf = async (ask: (answered: () => void) => void) => {
        const start = performance.now();
        for (let count = 0; count < messages; count += 1) await new Promise<void>(ask);
        return (performance.now() - start) / messages;
      };
      const app: number[] = [];
      const bare: number[] = [];
      for (let round = 0; round < rounds; round += 1) {
        app.push(
          await timeOf((answered) => {
            client.onDisplays(answered);
            client.requestDisplays();
          }),
        );
        bare.push(
          await timeOf((answered) => {
            hid.onmessage = ({ data }) => data.includes('"displays"') && answered();
            hid.send('{"type":"list_displays"}');
          }),
        );
      }
      leave();
      return { app, bare };
    },
    [client, viewer, MESSAGE_ROUNDS, MESSAGES_A_ROUND] as const,
  );
  return {
    what: 'a small message there and back',
    measured: median(times.app),
    bare: median(times.bare),
    unit: 'ms',
    aim: 'within 10 %',
  };
}

/** Which part of the frames that were sent showed. */
async function shownShare(page: Page): Promise<number> {
  await page.evaluate('marks.frames = [], marks.shown = 0');
  await page.waitForTimeout(SHOWN_SECONDS * 1000);
  const { frames, shown } = await marksOf(page);
  const sent = (frames.at(-1) ?? 0) - (frames[0] ?? 0) + 1;
  return (100 * shown) / sent;
}

/** Shows each frame as soon as it is there, on a page without anything else. */
async function openBarePicture(browser: Browser, lab: Lab, asked: Asked): Promise<Page> {
  const page = await browser.newPage({ ...SCREEN, baseURL: lab.url });
  await watchPictures(page);
  await page.goto('/nothing.txt');
  const viewer = await page.evaluateHandle(connectBare, asked);
  await viewer.evaluate(({ video }) => {
    const canvas = document.createElement('canvas');
    Object.assign(canvas, { width: 1920, height: 1080 });
    canvas.style.width = '100%';
    document.body.replaceChildren(canvas);
    const context = canvas.getContext('bitmaprenderer');
    video.onmessage = async ({ data }) => {
      context?.transferFromImageBitmap(await createImageBitmap(new Blob([data.slice(12)])));
    };
  });
  return page;
}

/** What all processes of the browser hold, in MiB: the least of a few looks, between which frames come
 * and go. */
async function memoryOf(browser: Browser, page: Page): Promise<number> {
  const ofPage = await page.context().newCDPSession(page);
  const ofBrowser = await browser.newBrowserCDPSession();
  const looks: number[] = [];
  for (let look = 0; look < MEMORY_LOOKS; look += 1) {
    await ofPage.send('HeapProfiler.collectGarbage');
    const { processInfo } = await ofBrowser.send('SystemInfo.getProcessInfo');
    const ids = processInfo.map(({ id }) => id).join(',');
    const sizes = execFileSync('ps', ['-o', 'rss=', '-p', ids], { encoding: 'utf8' });
    looks.push(sizes.split('\n').reduce((sum, size) => sum + Number(size) / 1024, 0));
    await page.waitForTimeout(1000);
  }
  return Math.min(...looks);
}

async function memoryGained(browser: Browser, page: Page) {
  const count = () => page.evaluate<number>('marks.frames.length');
  const showMore = async (frames: number) => {
    const shown = await count();
    const enough = `marks.frames.length >= ${shown + frames}`;
    await page.waitForFunction(enough, undefined, { timeout: LONGEST_SHOW_MS }).catch(() => {});
    return (await count()) - shown;
  };
  // Until then the page still settles.
  await showMore(MANY_FRAMES * 0.2);
  const before = await memoryOf(browser, page);
  const frames = await showMore(MANY_FRAMES);
  return { frames, gained: (await memoryOf(browser, page)) - before };
}

export async function measureConnection(executablePath: string): Promise<Figure[]> {
  const browser = await chromium.launch({ executablePath });
  const lab = await startLab({
    appFolder: process.env.APP_FOLDER ?? 'dist/account/web',
    computer: true,
  });
  const page = await browser.newPage({ ...SCREEN, baseURL: lab.url });
  await watchPictures(page);
  await openSession(page, 'nothing');
  await quit(page);
  const answer = await page.request.post('/api/auth/login', {
    data: { email: TECHNICIAN, password: PASSWORD },
  });
  const { accessToken: token } = await answer.json();
  const asked: Asked = { token, viewerId: 'v-bare', hostId: COMPUTER_ID };

  const figures = [await measureFirstPicture(page, asked)];
  await connectApp(page);
  figures.push(await measureRoundTrip(page, asked));

  // Encoded beforehand, so that a slow encoder doesn't count against the viewer.
  await lab.computer?.change({ stillFramesASecond: FRAMES_A_SECOND });
  const shown = await shownShare(page);
  await quit(page);
  const barePage = await openBarePicture(browser, lab, asked);
  const bareShown = await shownShare(barePage);
  await barePage.close();

  await lab.computer?.change({ stillFramesASecond: FAST });
  await page.bringToFront();
  await connectApp(page);
  const { frames, gained } = await memoryGained(browser, page);
  await Promise.all([browser.close(), lab.stop()]);
  figures.push(
    {
      what: `1080p frames shown, of ${FRAMES_A_SECOND} a second`,
      measured: shown,
      bare: bareShown,
      unit: '%',
      aim: '98 %',
    },
    {
      what: `memory gained over ${frames} frames, ${FAST} a second`,
      measured: gained,
      unit: 'MiB',
      aim: 'none',
    },
  );
  return figures;
}
