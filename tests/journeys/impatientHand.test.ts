// Somebody who taps everything twice: the second tap never lands on what the first has uncovered.
import type { Locator, Page } from '@playwright/test';
import { expectSignedIn, signIn, stopTime } from './journey.ts';
import { expect, heard, openSession, press, test } from './session.ts';

/** The second tap comes the moment that the first has taken the button away, however busy the machine. */
async function tapTwice(page: Page, button: Locator): Promise<void> {
  await button.tap({ trial: true });
  const box = await button.boundingBox();
  if (!box) throw new Error('The button is not on the screen.');
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  await stopTime(page);
  await page.touchscreen.tap(x, y);
  await expect(button).toBeHidden();
  await page.touchscreen.tap(x, y);
  await page.clock.resume();
}

test('an answer to a question is no click on the remote computer', async ({ page, computer }) => {
  await page.clock.install();
  await openSession(page, 'nothing');
  await press(page, 'More');
  await press(page, 'Restart');
  await tapTwice(page, page.getByRole('dialog').getByRole('button', { name: 'Cancel' }));
  // What follows on the same channel shows that nothing came before it.
  await press(page, 'System');
  await press(page, 'Ctrl');
  await expect
    .poll(() => heard(computer, 'hid'))
    .toEqual([{ type: 'hid', kind: 'key_down', keyCode: 17 }]);
});

test('the way back to the devices calls none of them', async ({ page, computer }) => {
  await page.clock.install();
  await openSession(page, 'nothing');
  await computer.order({ name: 'endSessions' });
  await page.evaluate(() => {
    window.addEventListener(
      'click',
      ({ target }) => {
        if (target instanceof Element) document.body.dataset.clicked = target.textContent;
      },
      true,
    );
  });
  await tapTwice(page, page.getByRole('button', { name: 'Back to my devices' }));
  await expectSignedIn(page);
  await expect(page.locator('body')).toHaveAttribute('data-clicked', '');
});

test('a double click leaves nothing selected', async ({ page }) => {
  await page.clock.install();
  await signIn(page);
  await stopTime(page);
  await page.getByRole('button', { name: 'Sign out' }).hover();
  await page.mouse.down();
  await page.mouse.up();
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
  expect(await page.evaluate(() => getSelection()?.toString())).toBe('');
});
