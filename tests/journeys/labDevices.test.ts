// A newcomer tries what the lab offers: whatever it shows online is really there.
import { signIn } from './journey.ts';
import { expect, openSession, press, test } from './session.ts';

test('a computer of the list answers, and so does one that was woken', async ({ page }) => {
  test.slow();
  await signIn(page);
  await press(page, 'Wake');
  await page.getByRole('button', { name: /^Front desk/ }).click();
  await expect(page.locator('canvas')).toHaveAttribute('width', '1920');
  await press(page, 'Quit');

  await expect(page.getByText(/^5 online/)).toBeVisible();
  // Rows that have just moved take no press for half a second.
  await page.waitForTimeout(600);
  await page.getByRole('button', { name: /^WORKSHOP-7/ }).click();
  await expect(page.locator('canvas')).toHaveAttribute('width', '1920');
});

test('a second phone has an ID of its own, and gets in while the first is cut off', async ({
  page,
  anotherPhone,
  lab,
  computer,
}) => {
  test.slow();
  const known = lab.world.machines.length;
  await openSession(page, 'nothing');
  lab.signalling.cut((await computer.look()).viewers[0]?.viewerId ?? '');
  await openSession(await anotherPhone(), 'nothing');
  await expect.poll(() => lab.world.machines).toHaveLength(known + 2);
});
