// Whoever is signed in sees their machines as they are now.
import { newMachine } from '../../lab/service/machines.ts';
import { NEIGHBOUR, TECHNICIAN } from '../../lab/service/seed.ts';
import {
  expect,
  expectSignedIn,
  sendSignIn,
  show,
  signIn,
  signOut,
  stopTime,
  test,
} from './journey.ts';
import { openHistoryOf } from './session.ts';

test('the list is counted, sorted, and fresh whenever it is in sight', async ({ page, lab }) => {
  const ownerId = lab.world.accountOf(TECHNICIAN)?.id ?? '';
  lab.world.machines = ['PC 10', 'PC 2'].map((name, at) =>
    newMachine({ ownerId, name, clientId: `21000000${at}`, isOnline: true }),
  );
  await page.clock.install();
  await signIn(page);

  // This device joins the account's list by itself.
  await expect.poll(() => lab.world.machines).toHaveLength(3);
  await page.clock.runFor(8000);
  await expect(page.getByText('2 online · 3 devices')).toBeVisible();
  await expect(page.getByText(/^PC \d+$/)).toHaveText(['PC 2', 'PC 10']);

  const loads = () => lab.hands.received('GET', '/machines').length;
  await show(page, 'hidden');
  await stopTime(page);
  // What the page has asked for so far arrives before this does.
  const askedFor = () => page.evaluate('fetch("/").then(({ ok }) => ok)');
  await askedFor();
  const before = loads();
  await page.clock.runFor(60_000);
  await show(page, 'visible');
  await lab.hands.waitFor('GET', '/machines', before + 1);
  await page.clock.runFor(7000);
  await askedFor();
  expect(loads()).toBe(before + 1);
  await page.clock.runFor(1000);
  await lab.hands.waitFor('GET', '/machines', before + 2);
});

test('the name of a computer that is off shows whole on phones of any width', async ({
  page,
  lab,
}) => {
  const ownerId = lab.world.accountOf(TECHNICIAN)?.id ?? '';
  const macAddress = '02:00:00:00:00:07';
  lab.world.machines = [
    newMachine({ ownerId, name: 'PC 2', clientId: '210000002', isOnline: true }),
    newMachine({ ownerId, name: 'DESKTOP-8K2P1RA', clientId: '210000007', macAddress }),
  ];
  await signIn(page);
  const name = page.getByText('DESKTOP-8K2P1RA');
  for (const width of [360, 390, 412, 450]) {
    await page.setViewportSize({ width, height: 900 });
    const cutOff = () => name.evaluate((text) => text.scrollWidth - text.clientWidth);
    await expect.poll(cutOff).toBe(0);
  }
});

test('a phone that its account gives up is the next account’s', async ({ page, lab }) => {
  lab.world.machines = [];
  const [technician, next] = [TECHNICIAN, NEIGHBOUR.email].map((email) =>
    lab.world.accountOf(email),
  );
  if (next) next.passwordHash = technician?.passwordHash ?? null;
  const owners = () =>
    lab.world.machines.map(
      ({ ownerId }) => lab.world.accounts.find(({ id }) => id === ownerId)?.email,
    );
  await signIn(page);
  await expect.poll(owners).toEqual([TECHNICIAN]);
  await page.getByRole('button', { name: /^Remove/ }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Remove' }).click();
  await expect.poll(owners).toEqual([]);

  // Neither another start nor a look elsewhere brings it back.
  await page.reload();
  await expectSignedIn(page);
  const loads = lab.hands.received('GET', '/machines').length;
  await lab.hands.waitFor('GET', '/machines', loads + 1);
  expect(owners()).toEqual([]);

  await signOut(page);
  await sendSignIn(page, NEIGHBOUR.email);
  await expect.poll(owners).toEqual([NEIGHBOUR.email]);
});

test.describe('on a low screen, where the header scrolls with the list', () => {
  test.use({ viewport: { width: 360, height: 480 } });

  test('the list is where it was after a look at a machine’s history', async ({ page, lab }) => {
    const ownerId = lab.world.accountOf(TECHNICIAN)?.id ?? '';
    lab.world.machines = Array.from({ length: 40 }, (_, at) =>
      newMachine({ ownerId, name: `PC ${at + 1}`, clientId: `${210000000 + at}`, isOnline: true }),
    );
    await signIn(page);
    const machine = page.getByRole('button', { name: /^PC 23 / });
    await page.getByRole('button', { name: /^PC 1 / }).hover();
    await expect(async () => {
      await page.mouse.wheel(0, 100);
      await expect(machine).toBeInViewport({ ratio: 1, timeout: 50 });
    }).toPass({ intervals: [0] });
    await openHistoryOf(page, /^PC 23 /);
    await page.getByRole('button', { name: 'Back' }).click();
    await expect(machine).toBeInViewport({ ratio: 1 });
  });
});
