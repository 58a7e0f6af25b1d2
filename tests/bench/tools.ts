// The tools under load: a flood of terminal output beside the bare emulator, and 2,000 processes
// beside a plain page just as long.
import { createRequire } from 'node:module';
import { type Browser, chromium, type JSHandle, type Page } from '@playwright/test';
import { startLab } from '../../lab/Lab.ts';
import { openSession } from '../journeys/session.ts';
import { sessionClient } from '../journeys/sessionClient.ts';
import { button, close, openTool } from '../journeys/tools.ts';
import type { Figure } from './Figure.ts';
import { framesDuring, scroll } from './frames.ts';

/**
 * The app's page and both bare pages open with these options, so they lay out at the same width;
 * the English locale matters because the tools are found by their English labels.
 */
const SCREEN = { viewport: { width: 412, height: 900 }, locale: 'en-US' };
const PROCESSES = 2000;
const ROUNDS = 7;
/**
 * Counted in bytes before encoding: a full piece of 4096 bytes becomes 5464 base64 characters.
 */
const PIECE = 4096;
/** Long enough for two refreshes. */
const BUSY_MS = 10_000;

type Feed = (base64: string) => void;
/**
 * Both are milliseconds. longestTask stays 0 when the browser reports no long task, that is, none
 * over 50 ms.
 */
type Flood = { time: number; longestTask: number };

/** A mebibyte of coloured lines, in the pieces in which it travels. */
function output(lastWord: string): string[] {
  // The colour changes from line to line, and the é takes two bytes in UTF-8, so the edge of a
  // piece may split a character or an escape sequence. The receiver has to carry such halves over
  // to the next piece.
  const line = (at: number) =>
    `\x1b[3${at % 8}m${at}\x1b[0m  C:\\Données\\Scan ${at}.pdf  read\r\n`;
  // The 30,000 lines come to about 1.48 million bytes, enough for the cut at 1,048,576 below.
  const lines = Buffer.from(Array.from({ length: 30_000 }, (_, at) => line(at)).join(''));
  // The cut may fall in the middle of a line, so the colour is reset and a new line begun before
  // the last word.
  const bytes = Buffer.concat([lines.subarray(0, 2 ** 20), Buffer.from(`\x1b[0m\r\n${lastWord}`)]);
  // With "end 0" as the last word there are 1,048,587 bytes, hence 257 pieces: 256 full ones and
  // one of 11 bytes. toString stops at the end of the buffer by itself.
  return Array.from({ length: Math.ceil(bytes.length / PIECE) }, (_, at) =>
    bytes.toString('base64', at * PIECE, (at + 1) * PIECE),
  );
}

/** Each piece comes as a message of its own, with no link to wait for, until the last line shows. */
function flood(feed: JSHandle<Feed>, lastWord: string): Promise<Flood> {
  // The function runs inside the page that owns the feed and can't see this module's variables, so
  // the pieces go along as an argument. They have arrived before the clock starts.
  return feed.evaluate(
    async (give, { pieces, last }) => {
      let longestTask = 0;
      const tasks = new PerformanceObserver((list) => {
        for (const { duration } of list.getEntries()) longestTask = Math.max(longestTask, duration);
      });
      // Leaves earlier work time to finish, so that its long tasks aren't counted as the flood's.
      await new Promise((rested) => setTimeout(rested, 300));
      tasks.observe({ type: 'longtask' });
      const screen = document.querySelector('[role=log]') ?? document.body;
      const { port1, port2 } = new MessageChannel();
      port1.onmessage = ({ data }) => give(data);
      const start = performance.now();
      await new Promise((shown) => {
        // The observer is in place before the first piece is posted, or the last line could slip
        // by unseen. The last word differs from round to round, so what an earlier round left on
        // the screen can't end this one.
        new MutationObserver((_, watcher) => {
          if (screen.textContent?.endsWith(last)) shown(watcher.disconnect());
        }).observe(screen, { subtree: true, childList: true, characterData: true });
        for (const piece of pieces) port2.postMessage(piece);
      });
      const time = performance.now() - start;
      // Long tasks are reported after they end, and disconnecting drops what hasn't been delivered
      // yet. The time is already taken, so this wait doesn't count in it.
      await new Promise((drawn) => setTimeout(drawn, 100));
      tasks.disconnect();
      return { time, longestTask };
    },
    { pieces: output(lastWord), last: lastWord },
  );
}

/** The emulator alone, of which nothing is read but the last line. */
async function bareEmulator(browser: Browser): Promise<JSHandle<Feed>> {
  const page = await browser.newPage(SCREEN);
  // The emulator is a CommonJS script and hangs its Terminal on exports, which a plain page lacks;
  // this global has to exist before the script tag is added.
  await page.setContent('<pre role="log"></pre><script>exports = {}</script>');
  await page.addScriptTag({ path: createRequire(import.meta.url).resolve('@xterm/headless') });
  // The last row of the buffer is copied into the log element that flood() watches. Blanks at its
  // end are trimmed, or the text would not end with the last word.
  return page
    .evaluateHandle<Feed>(`(() => {
    const emulator = new exports.Terminal({ cols: 53, rows: 28, scrollback: 500, allowProposedApi: true });
    emulator.onWriteParsed(() => {
      const { active } = emulator.buffer;
      document.querySelector('pre').textContent = active.getLine(active.length - 1).translateToString(true);
    });
    return { feed: (base64) => emulator.write(Uint8Array.fromBase64(base64)) };
  })()`)
    .then((made) => made.getProperty('feed'));
}

async function measureTerminal(browser: Browser, page: Page): Promise<Figure[]> {
  const client = await sessionClient(page);
  // Takes the function that tells the session's listeners of terminal data, so the flood enters
  // the app there and not over a connection.
  const app = await client.evaluateHandle((session) => session.onTerminalData.tell);
  const bare = await bareEmulator(browser);
  const floods: { app: Flood; bare: Flood }[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    // The two floods run one after the other, as the second await begins when the first is done,
    // so they don't compete for the processor. Alternating them lets a slow spell of the machine
    // touch both sides.
    floods.push({ app: await flood(app, `end ${round}`), bare: await flood(bare, `end ${round}`) });
  }
  // The median: of seven sorted times, index 7 >> 1 = 3 is the fourth. One odd round doesn't move
  // it.
  const middle = (side: 'app' | 'bare') =>
    floods.map((one) => one[side].time).sort((a, b) => a - b)[ROUNDS >> 1] ?? 0;
  return [
    {
      what: '1 MiB of terminal output, until its last line shows',
      measured: middle('app'),
      unit: 'ms',
      bare: middle('bare'),
      aim: 'within 1.5 times the bare emulator',
    },
    {
      what: 'its longest task over 50 ms',
      measured: Math.max(...floods.map((one) => one.app.longestTask)),
      unit: 'ms',
      aim: 'none',
    },
  ];
}

async function measureProcesses(browser: Browser, page: Page): Promise<Figure[]> {
  const plain = await browser.newPage(SCREEN);
  // 2,000 rows of 58 px make a page 116,000 px high, with no script or refresh to slow its
  // scrolling.
  await plain.setContent('<p style="height: 58px; margin: 0">worker.exe</p>'.repeat(PROCESSES));
  const bare = await framesDuring(plain, () => scroll(plain));
  await plain.close();

  const sheet = await openTool(page, 'Processes & services', 'Processes & services');
  await button(sheet, 'Terminate').first().waitFor();
  // Looking for a button is work for the page too, so each is found once.
  const columns = await sheet.getByRole('button', { name: /^(Name|CPU|Memory)/ }).elementHandles();
  // Run in this order, each for about BUSY_MS; turn counts from 0 within one doing.
  const doings: Record<string, (turn: number) => Promise<unknown>> = {
    scrolling: () => scroll(page),
    sorting: async (turn) => {
      // With three headings, turns 0, 1, 2 and 3 click the first, second, third and first again. A
      // dispatched event moves neither the pointer nor the focus.
      await columns[turn % columns.length]?.dispatchEvent('click');
      await page.waitForTimeout(400);
    },
    filtering: async () => {
      await page.keyboard.type('worker', { delay: 120 });
      // Six backspaces take away the six letters, so the next turn starts from the whole list
      // again.
      for (const _ of 'worker') await page.keyboard.press('Backspace', { delay: 120 });
    },
  };
  const figures: Figure[] = [];
  // Filtering types at whatever has the focus, so the search box must have it before the doings
  // begin.
  await sheet.getByRole('textbox').focus();
  for (const [doing, act] of Object.entries(doings)) {
    const end = Date.now() + BUSY_MS;
    const { perSecond, longest } = await framesDuring(page, async () => {
      // The time is looked at between turns, so a turn begun just before the end is still finished
      // and measured.
      for (let turn = 0; Date.now() < end; turn += 1) await act(turn);
    });
    const what = `${doing} 2,000 processes while they refresh`;
    figures.push(
      {
        what,
        measured: perSecond,
        unit: 'frames/s',
        bare: bare.perSecond,
        aim: '60 frames a second',
      },
      { what: `${doing}, longest frame`, measured: longest, unit: 'ms', bare: bare.longest },
    );
  }
  return figures;
}

export async function measureTools(executablePath: string): Promise<Figure[]> {
  const browser = await chromium.launch({ executablePath });
  const lab = await startLab({ appFolder: 'dist/account/web', computer: true });
  await lab.computer?.change({ stillFramesASecond: 1 });
  const page = await browser.newPage({ ...SCREEN, baseURL: lab.url });
  await openSession(page, 'nothing');

  const terminal = await openTool(page, 'Terminal', 'Remote terminal');
  await terminal.getByText('Robin>').waitFor();
  await terminal.getByRole('textbox').fill(`start worker.exe ${PROCESSES}`);
  await page.keyboard.press('Enter');
  // The processes must have been started before the terminal is flooded and closed, for
  // measureProcesses() relies on finding them in its list.
  await terminal.getByText('runs as PID').waitFor();
  const figures = await measureTerminal(browser, page);
  await close(terminal);
  figures.push(...(await measureProcesses(browser, page)));
  await Promise.all([browser.close(), lab.stop()]);
  return figures;
}
