// What is chosen in the settings holds in the next session, also after a new start of the app.
import { signIn } from './journey.ts';
import { attach, expect, heard, press, test } from './session.ts';

test('the pointer’s speed, the fit and the keyboard’s layout', async ({
  page,
  computer,
  fingers,
}) => {
  await signIn(page);
  await press(page, 'Settings');
  await press(page, 'Fill');
  await page
    .getByRole('group', { name: 'Cursor sensitivity' })
    .getByRole('button', { name: 'Slow' })
    .click();
  await press(page, 'Layout');
  await press(page, 'French (France) — AZERTY');
  await expect(page.getByRole('button', { name: 'Layout' })).toContainText('AZERTY');

  await page.reload();
  await page.getByRole('button', { name: /^Lab computer/ }).click();
  await expect(page.locator('canvas')).toHaveAttribute('width', '1920');
  await expect(page.locator('canvas')).toHaveCSS('object-fit', 'cover');

  // The 40 points after the drag has begun are 48 pixels of a picture that fills the screen.
  await fingers.move([{ x: 200, y: 450 }], [{ x: 240, y: 450 }], [{ x: 280, y: 450 }]);
  await expect.poll(async () => (await computer.look()).pointer.x).toBe(960 + 48 / 2);

  // A phone's first keyboard brings a notice about layouts.
  await Promise.all([attach(page, true), press(page, 'Got it')]);
  await page.keyboard.press('KeyA');
  const typed = { type: 'hid', kind: 'key_down', key: 'q' };
  await expect.poll(() => heard(computer, 'hid')).toContainEqual(typed);
});
