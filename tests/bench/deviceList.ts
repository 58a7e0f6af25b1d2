// Scrolling a list of 2,000 machines, and typing beside it: how evenly the frames come, next to a
// plain page just as long in the same browser.
import { type Browser, chromium, type Page } from '@playwright/test';
import { startLab } from '../../lab/Lab.ts';
import { newMachine } from '../../lab/service/machines.ts';
import { TECHNICIAN } from '../../lab/service/seed.ts';
import type { World } from '../../lab/service/World.ts';
import { signIn } from '../journeys/journey.ts';
import type { Figure } from './Figure.ts';
import { framesDuring, scroll } from './frames.ts';

const MACHINES = 2000;
/**
 * The height of a row on the plain page: 2,000 of them make it 148,000 pixels long.
 */
const ROW_PX = 74;
const SCREEN = { viewport: { width: 412, height: 900 }, locale: 'en-US' };

/**
 * Clears before typing, not after, so the last digits stay in the field when it ends. Five rounds
 * of eight keys, 30 ms apart, take a little over a second.
 */
async function type(page: Page): Promise<void> {
  for (let round = 0; round < 5; round += 1) {
    await page.locator('input').first().fill('');
    await page.locator('input').first().pressSequentially('12345678', { delay: 30 });
  }
}

/**
 * Mixes the rows: of 2,000 machines 286 are phones and 1,333 are online. Machine 0 is an offline
 * phone called Office 0 PC 0. They were last seen a minute apart, the last one some 33 hours ago.
 */
function fillWorld(world: World): void {
  const ownerId = world.accountOf(TECHNICIAN)?.id ?? '';
  const now = world.clock.now();
  world.machines = Array.from({ length: MACHINES }, (_, at) =>
    newMachine({
      ownerId,
      clientId: String(200_000_000 + at),
      name: `Office ${at % 40} PC ${at}`,
      deviceType: at % 7 === 0 ? 'phone' : 'desktop',
      isOnline: at % 3 > 0,
      lastSeenAt: now - at * 60_000,
    }),
  );
}

/**
 * Signing in loads the machines, so the world must be filled before this is called.
 */
async function openList(browser: Browser, url: string): Promise<Page> {
  const page = await browser.newPage({ ...SCREEN, baseURL: url });
  await signIn(page);
  return page;
}

async function openPlainPage(browser: Browser): Promise<Page> {
  const page = await browser.newPage(SCREEN);
  const rows = Array.from({ length: MACHINES }, (_, at) => `<p>Office PC ${at}</p>`).join('');
  // Without margins the rows are exactly as high as given. The fixed input stays in view and gives
  // type() its field.
  await page.setContent(
    `<style>p { height: ${ROW_PX}px; margin: 0 }</style><input style="position: fixed">${rows}`,
  );
  return page;
}

export async function measureDeviceList(executablePath: string): Promise<Figure[]> {
  const browser = await chromium.launch({ executablePath });
  const lab = await startLab({ appFolder: 'dist/account/web' });
  fillWorld(lab.world);
  const figures: Figure[] = [];
  // Opened one after the other, and both stay open through all measurements.
  const [list, plain] = [await openList(browser, lab.url), await openPlainPage(browser)];
  // Scrolling has to come first: typing leaves 12345678 in the field, and no machine's name or id
  // contains that, so a filtered list would have nothing left to scroll.
  for (const [doing, act] of [
    ['scrolling', scroll],
    ['typing', type],
  ] as const) {
    // A page in the background gets few frames or none, so the one to be measured is brought
    // forward each time.
    await list.bringToFront();
    const measured = await framesDuring(list, () => act(list));
    await plain.bringToFront();
    const bare = await framesDuring(plain, () => act(plain));
    figures.push(
      {
        what: `${doing}, 2,000 machines`,
        measured: measured.perSecond,
        unit: 'frames/s',
        bare: bare.perSecond,
        aim: '60 frames a second',
      },
      {
        what: `${doing}, longest frame`,
        measured: measured.longest,
        unit: 'ms',
        bare: bare.longest,
      },
    );
  }
  await Promise.all([browser.close(), lab.stop()]);
  return figures;
}
