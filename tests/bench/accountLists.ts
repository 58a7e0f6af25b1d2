// Scrolling and searching the contacts and the histories at their longest: how evenly the frames come,
// next to a plain page in the same browser.
import { chromium, type Page } from '@playwright/test';
import { startLab } from '../../lab/Lab.ts';
import { HOUR, MINUTE } from '../../lab/service/Clock.ts';
import { CLINIC_ID, COMPUTER_ID, TECHNICIAN } from '../../lab/service/seed.ts';
import type { World } from '../../lab/service/World.ts';
import { signIn } from '../journeys/journey.ts';
import { openHistoryOf, press } from '../journeys/session.ts';
import type { Figure } from './Figure.ts';
import { framesDuring, scroll } from './frames.ts';

/**
 * A phone-sized window, shared by the plain page and the app's page so that both draw the same
 * area.
 */
const SCREEN = { viewport: { width: 412, height: 900 }, locale: 'en-US' };

/** The service gives 100 contacts and 200 sessions at most; a machine's history has no limit. */
function fillWorld(world: World): void {
  const accountId = world.accountOf(TECHNICIAN)?.id ?? '';
  const now = world.clock.now();
  const many = <Item>(length: number, make: (at: number) => Item) =>
    Array.from({ length }, (_, at) => make(at));
  // Gives every third row to the clinic, starting at 0: 34 of the 100 contacts and 334 of the
  // 1,000 visits.
  const organizationOf = (at: number) => (at % 3 === 0 ? CLINIC_ID : null);
  // The machine ids run from 100200000 to 100200693 in steps of 7. Typing 10020007 in search()
  // therefore leaves two that begin so: contacts 10 and 11, with 100200070 and 100200077.
  world.contacts = many(100, (at) => ({
    id: `contact-${at}`,
    ownerId: accountId,
    organizationId: organizationOf(at),
    name: `Customer ${at}`,
    machineId: String(100_200_000 + at * 7),
    email: `customer${at}@example.org`,
    phone: null,
    favoriteOf: [],
  }));
  // Newest first, an hour apart, with lengths from 0 to 89 minutes: session-0 began two hours ago,
  // so none ends in the future. The 1,000 even ones are on the lab's computer.
  world.remoteSessions = many(2000, (at) => ({
    id: `session-${at}`,
    machineClientId: at % 2 === 0 ? COMPUTER_ID : String(100_200_000 + at),
    viewerAccountId: accountId,
    viewerEmail: TECHNICIAN,
    viewerDeviceId: '530000001',
    startedAt: now - (at + 2) * HOUR,
    endedAt: now - (at + 2) * HOUR + (at % 90) * MINUTE,
    reason: 'client',
  }));
  // Together with the 1,000 sessions on the same computer these make the 2,000 records of a
  // machine measured below. Their times interleave: note-1 and session-0 both began two hours ago.
  // The notes run from no text to five repeats, so the rows differ in content.
  world.interventions = many(1000, (at) => ({
    id: `note-${at}`,
    accountId,
    organizationId: organizationOf(at),
    machineClientId: COMPUTER_ID,
    title: `Visit ${at}`,
    notes: 'Looked at it, and mended what was broken. '.repeat(at % 6),
    category: 'maintenance',
    durationSeconds: 60 * at,
    startedAt: now - 2 * at * HOUR,
  }));
}

/** The first digits keep every row, the last ones hardly any. */
async function search(page: Page): Promise<void> {
  for (let round = 0; round < 5; round += 1) {
    // Eight keys, 100 ms apart, over five rounds: about four seconds of typing in which frames are
    // counted.
    await page.locator('input').first().pressSequentially('10020007', { delay: 100 });
    // Empties the field in one step, so the next round starts from the whole list again.
    await page.locator('input').first().fill('');
  }
}

export async function measureAccountLists(executablePath: string): Promise<Figure[]> {
  const browser = await chromium.launch({ executablePath });
  const lab = await startLab({ appFolder: 'dist/account/web' });
  fillWorld(lab.world);
  const plain = await browser.newPage(SCREEN);
  // The fixed input stays on screen while the page scrolls and gives search() its field. No script
  // listens to it, so typing costs just what the browser itself needs.
  await plain.setContent(
    `<input style="position: fixed">${'<p style="height: 120px">Customer</p>'.repeat(200)}`,
  );
  // The keys are the values that measure() takes as `doing`: another kind of action needs its bare
  // counterpart here. The two run one after the other, and the page closes before the app's opens,
  // so they don't compete for frames.
  const bare = {
    scrolling: await framesDuring(plain, () => scroll(plain)),
    searching: await framesDuring(plain, () => search(plain)),
  };
  await plain.close();

  const page = await browser.newPage({ ...SCREEN, baseURL: lab.url });
  await signIn(page);
  const figures: Figure[] = [];
  const measure = async (doing: keyof typeof bare, list: string, act: () => Promise<unknown>) => {
    const { perSecond, longest } = await framesDuring(page, act);
    const what = `${doing} ${list}`;
    figures.push(
      {
        what,
        measured: perSecond,
        unit: 'frames/s',
        bare: bare[doing].perSecond,
        aim: '60 frames a second',
      },
      { what: `${what}, longest frame`, measured: longest, unit: 'ms', bare: bare[doing].longest },
    );
  };
  for (const { list, open, frames, isSearched } of [
    // The contacts end sooner than the usual scroll does.
    { list: '100 contacts', open: () => press(page, 'Contacts'), frames: 160, isSearched: true },
    { list: '200 sessions', open: () => press(page, 'Session history'), isSearched: true },
    {
      list: '2,000 records of a machine',
      open: () => openHistoryOf(page, /^Lab computer/),
      isSearched: false,
    },
  ]) {
    await open();
    // Waits for the first row, so that loading the list isn't counted as scrolling.
    await page.getByRole('group').first().waitFor();
    await measure('scrolling', list, () => scroll(page, frames));
    if (isSearched) await measure('searching', list, () => search(page));
    // The next round's open() starts from the screen that this returns to.
    await press(page, 'Back');
  }
  await Promise.all([browser.close(), lab.stop()]);
  return figures;
}
