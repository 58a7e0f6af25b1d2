// From opening the address to the first screen that takes input, beside an empty react-native-web
// page from the same server; and the size of each bundle.
import { globSync, mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { gzipSync } from 'node:zlib';
import { type Browser, chromium } from '@playwright/test';
import { startLab } from '../../lab/Lab.ts';
import { type Figure, median } from './Figure.ts';

const ROUNDS = 15;
const EMPTY = 'dist/bench/empty';

const { run, bundle, EDITIONS } = createRequire(import.meta.url)('../../tools/prepare.cjs');

async function buildEmptyPage(): Promise<void> {
  rmSync(EMPTY, { recursive: true, force: true });
  mkdirSync(EMPTY, { recursive: true });
  const built = await run('expo', [
    'export:embed',
    ...['--platform', 'web', '--dev', 'false', '--minify', 'true'],
    ...['--entry-file', 'tests/bench/emptyPage.ts', '--bundle-output', `${EMPTY}/empty.js`],
  ]);
  if (!built.ok) throw new Error(built.output);
  writeFileSync(
    `${EMPTY}/index.html`,
    '<!doctype html><html><head></head><body><div id="root"></div><script src="/empty.js" defer></script></body></html>',
  );
}

/** The time until a text field can be filled, in a browser that has seen nothing. */
async function timeToInput(browser: Browser, url: string): Promise<number> {
  const context = await browser.newContext({ locale: 'en-US' });
  const page = await context.newPage();
  await page.addInitScript(() => {
    const watch = () => {
      if (document.querySelector('input')) console.info('takes input', performance.now());
      else requestAnimationFrame(watch);
    };
    watch();
  });
  // The page tells by itself: a locator would run a large script of its own in the page that is timed.
  const [told] = await Promise.all([
    page.waitForEvent('console', (line) => line.text().startsWith('takes input')),
    page.goto(url),
  ]);
  await context.close();
  return Number(told.text().split(' ').at(-1));
}

export async function measureOpening(executablePath: string): Promise<Figure[]> {
  await buildEmptyPage();
  const browser = await chromium.launch({ executablePath });
  const app = await startLab({ appFolder: 'dist/account/web' });
  const empty = await startLab({ appFolder: EMPTY });
  const measured: number[] = [];
  const bare: number[] = [];
  // In turn, so that whatever else the machine does weighs on both alike.
  for (let round = 0; round < ROUNDS; round += 1) {
    measured.push(await timeToInput(browser, app.url));
    bare.push(await timeToInput(browser, empty.url));
  }
  await Promise.all([app.stop(), empty.stop(), browser.close()]);

  const figures: Figure[] = [
    {
      what: 'opening the app until it takes input',
      measured: median(measured),
      bare: median(bare),
      unit: 'ms',
      aim: 'twice the empty page',
    },
  ];
  for (const edition of EDITIONS) {
    for (const platform of ['web', 'android']) {
      await bundle(edition, platform);
      const files = globSync(`dist/${edition}/${platform}/_expo/static/js/**/*.{js,hbc}`);
      const size = files.reduce((sum, file) => sum + statSync(file).size, 0);
      const packed = files.reduce((sum, file) => sum + gzipSync(readFileSync(file)).length, 0);
      const what = `code of the ${edition} edition for ${platform}`;
      figures.push({ what, measured: size / 1024, unit: 'KiB' });
      figures.push({ what: `${what}, compressed`, measured: packed / 1024, unit: 'KiB' });
    }
  }
  return figures;
}
