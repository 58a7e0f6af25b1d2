// How fast a pointer reaches the remote computer while thirty frames a second arrive, and how long the
// page is ever busy without a break, beside a page that does nothing but send.
import { type Browser, chromium, type Page } from '@playwright/test';
import { startLab } from '../../lab/Lab.ts';
import { Fingers } from '../journeys/fingers.ts';
import { openSession } from '../journeys/session.ts';
import type { Figure } from './Figure.ts';

/**
 * With 16 ms between moves, one pass of 900 takes at least 14.4 s.
 */
const MOVES = 900;
const MINUTE = 60_000;
const FRAME_MS = 16;
const SCREEN = { viewport: { width: 1180, height: 820 }, locale: 'en-US' };

type Moves = { median: number; late: number };

/** Notes how long each move of the pointer takes to get into a data channel. */
async function watchMoves(page: Page): Promise<void> {
  // An init script runs before any script of the page that is opened next, so this has to be
  // called before the page goes anywhere; otherwise moves are sent through the unpatched `send`
  // and nothing is noted.
  await page.addInitScript(() => {
    const delays: number[] = [];
    let movedAt = 0;
    const note = () => {
      movedAt = performance.now();
    };
    // Capturing on the window comes before the handlers further down, so the delay covers all that
    // the page does with the event.
    window.addEventListener('pointermove', note, { capture: true });
    const { send } = RTCDataChannel.prototype;
    RTCDataChannel.prototype.send = function (this: RTCDataChannel, data: unknown) {
      // Sends first and takes the time afterwards, so that the cost of `send` itself counts.
      // `Reflect.apply` keeps the channel as `this`, which the native method needs.
      Reflect.apply(send, this, [data]);
      if (String(data).includes('mouse_move')) delays.push(performance.now() - movedAt);
    };
    Object.assign(window, { moveDelays: delays });
  });
}

/**
 * Needs a page prepared by `watchMoves`. The wait after each move lets its message go out before
 * the next one resets the start time.
 */
async function delaysOfMoves(page: Page): Promise<Moves> {
  // Emptied in place, because the patched `send` holds on to this very array; a new one under the
  // same name would stay empty.
  await page.evaluate('moveDelays.length = 0');
  for (let step = 0; step < MOVES; step += 1) {
    // Keeps x within 300 to 799 and y within 300 to 499, and no two moves in a row land on the
    // same point: step 100 goes to (500, 400), step 101 to (507, 403).
    await page.mouse.move(300 + ((step * 7) % 500), 300 + ((step * 3) % 200));
    await page.waitForTimeout(FRAME_MS);
  }
  const delays: number[] = await page.evaluate('moveDelays');
  delays.sort((a, b) => a - b);
  // Of 900 sorted delays, the median is the one at index 450 and the 95th percentile the one at
  // 855. With no delays at all both are NaN, not a flattering zero.
  const at = (share: number) => delays[Math.floor(delays.length * share)] ?? Number.NaN;
  return { median: at(0.5), late: at(0.95) };
}

type TraceEvent = { name: string; pid: number; tid: number; dur?: number; args: { name?: string } };

/** The longest that the page's own thread was busy without a break. */
async function longestTask(page: Page, happen: () => Promise<void>): Promise<number> {
  const browser = page.context().browser();
  const categories = ['devtools.timeline', 'disabled-by-default-devtools.timeline'];
  await browser?.startTracing(page, { categories });
  await happen();
  const trace = await browser?.stopTracing();
  const { traceEvents }: { traceEvents: TraceEvent[] } = JSON.parse(String(trace));
  // Both numbers make the key, since a thread's number tells it apart only together with its
  // process.
  const thread = ({ pid, tid }: TraceEvent) => `${pid} ${tid}`;
  // Threads get their names in events of their own, so the page's main threads have to be found
  // before any task can be told to be theirs.
  const pages = new Set(
    traceEvents.filter(({ args }) => args.name === 'CrRendererMain').map(thread),
  );
  // The trace counts in microseconds: a `dur` of 12,500 becomes 12.5 ms. An event without a
  // duration counts as 0, and so does a trace without a matching task.
  return traceEvents.reduce(
    (longest, event) =>
      event.name === 'RunTask' && pages.has(thread(event))
        ? Math.max(longest, (event.dur ?? 0) / 1000)
        : longest,
    0,
  );
}

/** Moves, zooms and draws in turn, for a third of the time each. */
async function useSession(page: Page): Promise<void> {
  const fingers = new Fingers(page);
  // Looks at the clock only between acts, so the last one may run past the end. As all ends are
  // reckoned from one start, that shortens the next part and not the whole minute lengthens by it.
  const until = async (end: number, act: (step: number) => Promise<void>) => {
    for (let step = 0; Date.now() < end; step += 1) await act(step);
  };
  const start = Date.now();

  await until(start + MINUTE / 3, async (step) => {
    await page.mouse.move(300 + ((step * 7) % 500), 300 + ((step * 3) % 200));
    await page.waitForTimeout(FRAME_MS);
  });

  const apart = (distance: number) => [
    { x: 590 - distance, y: 400 },
    { x: 590 + distance, y: 420 },
  ];
  // The fingers start 120 px apart and end 510 px apart (60 + 39 × 5 = 255 to each side), around
  // the middle of the 1180 px wide screen.
  const wider = Array.from({ length: 40 }, (_, step) => apart(60 + step * 5));
  await until(start + (2 * MINUTE) / 3, async (step) => {
    // Spreads on even steps and pinches on odd ones, each starting where the last one ended, so
    // the zoom doesn't run off in one direction.
    await fingers.move(...(step % 2 === 0 ? wider : wider.toReversed()));
  });

  await page.getByRole('button', { name: 'More' }).click();
  await page.getByRole('button', { name: 'Annotate' }).click();
  await until(start + MINUTE, async (step) => {
    // One finger goes from x 200 to x 790 in a wave of 20 px up and down. Each stroke starts 31 px
    // lower than the last, wrapping at 300, so that strokes spread over the picture.
    const stroke = Array.from({ length: 60 }, (_, at) => [
      { x: 200 + at * 10, y: 250 + ((step * 31) % 300) + 20 * Math.sin(at / 4) },
    ]);
    await fingers.move(...stroke);
  });
}

/** The same moves on a page whose only work is to send them. */
async function measureBare(browser: Browser): Promise<Moves & { task: number }> {
  const page = await browser.newPage(SCREEN);
  await watchMoves(page);
  await page.goto('about:blank');
  await page.evaluate(async () => {
    const [here, there] = [new RTCPeerConnection(), new RTCPeerConnection()];
    // Both ends live in this page, so candidates pass straight across without a server between
    // them.
    here.onicecandidate = ({ candidate }) => void there.addIceCandidate(candidate ?? undefined);
    there.onicecandidate = ({ candidate }) => void here.addIceCandidate(candidate ?? undefined);
    // The channel has to exist before the offer is made: without it the offer would have nothing
    // to negotiate, and `opened` would never resolve.
    const channel = here.createDataChannel('bare');
    const opened = new Promise((resolve) => channel.addEventListener('open', resolve));
    await here.setLocalDescription();
    if (here.localDescription) await there.setRemoteDescription(here.localDescription);
    await there.setLocalDescription();
    if (there.localDescription) await here.setRemoteDescription(there.localDescription);
    await opened;
    // The text must hold `mouse_move`, for that is how the patched `send` knows which messages to
    // time.
    window.addEventListener('pointermove', ({ clientX: x, clientY: y }) =>
      channel.send(JSON.stringify({ kind: 'mouse_move', x, y })),
    );
  });
  const moves = await delaysOfMoves(page);
  // A second pass, so that tracing cannot slow the moves whose delays were taken above.
  const task = await longestTask(page, async () => void (await delaysOfMoves(page)));
  await page.close();
  return { ...moves, task };
}

export async function measureInput(executablePath: string): Promise<Figure[]> {
  const browser = await chromium.launch({ executablePath });
  const lab = await startLab({ appFolder: 'dist/account/web', computer: true });
  await lab.computer?.change({ restless: true });
  const page = await browser.newPage({ ...SCREEN, hasTouch: true, baseURL: lab.url });
  await watchMoves(page);
  await openSession(page, 'mouseAndKeyboard');

  const moves = await delaysOfMoves(page);
  const task = await longestTask(page, () => useSession(page));
  const bare = await measureBare(browser);
  await Promise.all([lab.stop(), browser.close()]);

  const what = 'from a pointer event to its message in the channel';
  return [
    { what, measured: moves.median, bare: bare.median, unit: 'ms', aim: 'under 2 ms' },
    {
      what: `${what}, 95th percentile`,
      measured: moves.late,
      bare: bare.late,
      unit: 'ms',
      aim: 'under one frame',
    },
    {
      what: 'the longest task in a minute of moving, zooming and drawing',
      measured: task,
      bare: bare.task,
      unit: 'ms',
      aim: 'under 50 ms',
    },
  ];
}
