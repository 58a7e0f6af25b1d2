// A locked computer is opened from afar, by somebody who keeps both hands on the keyboard.
import { expect, openSession, test } from './session.ts';

test('the password goes to the dialog from its first key on, and never leaves as keys', async ({
  page,
  computer,
}) => {
  await openSession(page, 'mouseAndKeyboard');
  await computer.order({ name: 'lock' });
  // The session moves over to the sign-in screen; until it is there, nothing can be sent.
  await expect(page.getByText(/^Computer locked: view only/)).toBeVisible();
  await page.getByRole('button', { name: 'Unlock' }).click();
  await expect(page.getByRole('heading', { name: 'Unlock the remote computer' })).toBeVisible();
  await page.keyboard.type('quiet-harbour');
  await page.keyboard.press('Enter');
  await expect.poll(async () => (await computer.look()).locked).toBe(false);
  const { received } = await computer.look();
  expect(JSON.stringify(received)).not.toContain('key_down');
});
