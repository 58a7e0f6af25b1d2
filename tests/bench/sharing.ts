// The phone as a host, beside bare peer connections that send the same track from the same page to the
// same viewers: how soon and how smoothly it shows, how fast it obeys, and what it keeps of a visit.
import { chromium, type JSHandle, type Page } from '@playwright/test';
import { startLab } from '../../lab/Lab.ts';
import { PASSWORD, TECHNICIAN } from '../../lab/service/seed.ts';
import { consentPrompt, startSharing } from '../journeys/host.ts';
import { bareEnds } from './barePhone.ts';
import { type Figure, median } from './Figure.ts';

const CONNECTIONS = 25;
/** Until then the prompt takes no Accept. */
const PROMPT_SEEN_MS = 1200;
/** The drawn phone paints a frame this often. */
const BEAT_MS = 50;
const VIEWERS_AT_ONCE = 4;
const WATCHED_SECONDS = 10;
const KEYS = 500;
const VISITS = 50;
const NOTICES_FADE_MS = 9000;
const BARE_ID = '987654321';

type Viewer = JSHandle<Awaited<ReturnType<ReturnType<typeof bareEnds>['view']>>>;
/** Lets one more viewer in; `ms` is the time from the acceptance to its first picture. */
type Admit = () => Promise<{ viewer: Viewer; ms: number }>;
type Marks = { stream?: MediaStream; tappedAt: number; heardAt: number; obeyedAfter: number[] };

/** Runs in the phone's page before the app: notes its capture, taps on it, and messages for it. */
function watchPhone(): void {
  const marks: Marks = { tappedAt: 0, heardAt: 0, obeyedAfter: [] };
  Object.assign(window, { marks });
  const { captureStream } = HTMLCanvasElement.prototype;
  HTMLCanvasElement.prototype.captureStream = function (rate) {
    marks.stream = captureStream.call(this, rate);
    return marks.stream;
  };
  addEventListener('pointerup', () => Object.assign(marks, { tappedAt: Date.now() }), true);
  window.RTCPeerConnection = class extends RTCPeerConnection {
    constructor(configuration?: RTCConfiguration) {
      super(configuration);
      this.addEventListener('datachannel', ({ channel }) => {
        channel.addEventListener('message', () => {
          marks.heardAt = performance.now();
        });
      });
    }
  };
}

const leave = (viewer: Viewer) => viewer.evaluate(({ leave }) => leave());

async function visit(admit: Admit): Promise<number> {
  const { viewer, ms } = await admit();
  await leave(viewer);
  await viewer.dispose();
  return ms;
}

/** Of the viewer that gets the fewest. */
async function framesASecond(admit: Admit): Promise<number> {
  const viewers: Viewer[] = [];
  while (viewers.length < VIEWERS_AT_ONCE) viewers.push((await admit()).viewer);
  const rates = viewers.map((viewer) =>
    viewer.evaluate(async ({ framesShown }, seconds) => {
      const before = framesShown();
      await new Promise((resolve) => setTimeout(resolve, seconds * 1000));
      return (framesShown() - before) / seconds;
    }, WATCHED_SECONDS),
  );
  const slowest = Math.min(...(await Promise.all(rates)));
  await Promise.all(viewers.map(leave));
  return slowest;
}

/** From each message's arrival in the page to its call of the stand-in, shortest first. */
async function obeyingTimes(phone: Page, admit: Admit): Promise<number[]> {
  const { viewer } = await admit();
  await phone.evaluate(`tresolva.standIns.RemoteControl.calls.push = (call) =>
    call === 'deleteBackward' && marks.obeyedAfter.push(performance.now() - marks.heardAt)`);
  await viewer.evaluate(async ({ hid }, keys) => {
    for (let sent = 0; sent < keys; sent += 1) {
      await new Promise((resolve) => setTimeout(resolve, 10));
      hid.send('{"type":"hid","kind":"key_down","keyCode":8}');
    }
  }, KEYS);
  await phone.waitForFunction(`marks.obeyedAfter.length === ${KEYS}`);
  await leave(viewer);
  return (await phone.evaluate<number[]>('marks.obeyedAfter')).toSorted((a, b) => a - b);
}

/** What the browser notes of each page for its own tools: how long tasks took, what moved, what was sent. */
const BROWSERS_NOTES =
  /^(Performance|LayoutShift|TaskAttribution|DOMRectReadOnly|blink::(ScriptTimingInfo|NetworkResourcesData))/;

/** In KiB, without the browser's notes and the code that it compiles as it warms up. */
async function heapOf(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  const chunks: string[] = [];
  session.on('HeapProfiler.addHeapSnapshotChunk', ({ chunk }) => chunks.push(chunk));
  await session.send('Runtime.discardConsoleEntries');
  await session.send('HeapProfiler.collectGarbage');
  await session.send('HeapProfiler.takeHeapSnapshot');
  await session.detach();
  const { snapshot, nodes, strings } = JSON.parse(chunks.join(''));
  const fields: string[] = snapshot.meta.node_fields;
  const at = (field: string) => fields.indexOf(field);
  const [type, name, size] = [at('type'), at('name'), at('self_size')];
  const code = snapshot.meta.node_types[type].indexOf('code');
  let bytes = 0;
  for (let node = 0; node < nodes.length; node += fields.length) {
    const isOurs = nodes[node + type] !== code && !BROWSERS_NOTES.test(strings[nodes[node + name]]);
    if (isOurs) bytes += nodes[node + size];
  }
  return bytes / 1024;
}

async function memoryGained(phone: Page, admit: Admit): Promise<number> {
  const held = async () => {
    await phone.getByText('Online, waiting for a connection').waitFor();
    await phone.waitForTimeout(NOTICES_FADE_MS);
    return heapOf(phone);
  };
  const before = await held();
  for (let count = 0; count < VISITS; count += 1) await visit(admit);
  return (await held()) - before;
}

export async function measureSharing(executablePath: string): Promise<Figure[]> {
  const browser = await chromium.launch({ executablePath });
  const lab = await startLab({ port: 0, appFolder: 'dist/account/web' });
  const screen = { baseURL: lab.url, viewport: { width: 412, height: 900 }, locale: 'en-US' };
  const phone = await browser.newPage(screen);
  await phone.addInitScript(watchPhone);
  const clientId = await startSharing(phone);
  const data = { email: TECHNICIAN, password: PASSWORD };
  const { accessToken } = await (await phone.request.post('/api/auth/login', { data })).json();
  const token = String(accessToken);

  const stream = await phone.evaluateHandle<MediaStream>('marks.stream');
  const bareHost = await (await phone.evaluateHandle(bareEnds, token)).evaluateHandle(
    ({ host }, [id, stream]) => host(id, stream),
    [BARE_ID, stream] as const,
  );
  const audience = await browser.newPage(screen);
  await audience.goto('/nothing.txt');
  const ends = await audience.evaluateHandle(bareEnds, token);

  let asked = 0;
  const admitAt =
    (hostId: string, accept: () => Promise<number>): Admit =>
    async () => {
      asked += 1;
      const ids = [`v-${asked}`, hostId] as const;
      const viewer = await ends.evaluateHandle(({ view }, ids) => view(...ids), ids);
      // A person takes a moment to answer, in which the viewer finds its addresses. The moment
      // varies, or every Accept would fall on the same point between two frames.
      const beat = ((asked % CONNECTIONS) * BEAT_MS) / CONNECTIONS;
      await audience.waitForTimeout(PROMPT_SEEN_MS + beat);
      const acceptedAt = await accept();
      return { viewer, ms: (await viewer.evaluate(({ pictureAt }) => pictureAt)) - acceptedAt };
    };
  const app = admitAt(clientId, async () => {
    await consentPrompt(phone).getByRole('button', { name: 'Accept' }).click();
    return phone.evaluate<number>('marks.tappedAt');
  });
  const bare = admitAt(BARE_ID, async () => {
    await phone.waitForFunction((host) => host.isAsked(), bareHost);
    return bareHost.evaluate((host) => host.accept());
  });

  // From its first viewer on the capture never rests, for the bare connections need it too.
  const { viewer: firstViewer } = await app();
  await phone.evaluate("tresolva.standIns.ScreenRecord.mood = 'refuses'");
  await leave(firstViewer);

  const firstPictures = { app: [] as number[], bare: [] as number[] };
  for (let round = 0; round < CONNECTIONS; round += 1) {
    firstPictures.app.push(await visit(app));
    firstPictures.bare.push(await visit(bare));
  }
  const obeying = await obeyingTimes(phone, app);
  const figures: Figure[] = [
    {
      what: 'from Accept to the first picture',
      measured: median(firstPictures.app),
      bare: median(firstPictures.bare),
      unit: 'ms',
      aim: 'within 1.2 times',
    },
    {
      what: `the slowest of ${VIEWERS_AT_ONCE} viewers`,
      measured: await framesASecond(app),
      bare: await framesASecond(bare),
      unit: 'frames/s',
      aim: '0.9 times or better',
    },
    {
      what: 'from a message to its gesture',
      measured: median(obeying),
      unit: 'ms',
      aim: 'under 2 ms',
    },
    {
      what: 'the same for 99 in 100',
      measured: obeying[Math.floor(KEYS * 0.99)] ?? Number.NaN,
      unit: 'ms',
    },
    {
      what: `memory gained over ${VISITS} viewers who come and go`,
      measured: await memoryGained(phone, app),
      bare: await memoryGained(phone, bare),
      unit: 'KiB',
      aim: 'none',
    },
  ];
  await Promise.all([browser.close(), lab.stop()]);
  return figures;
}
