// Somebody reads out the code of their phone, and the technician types it as they hear it.
import { expect, signIn, test } from './journey.ts';

test('a guest code is typed as heard, shown as read out and sent bare', async ({ page, lab }) => {
  const guest = { id: 'guest', clientId: '912345678', code: 'AB39KF', wrongCodes: 0 };
  lab.world.guestSessions = [{ ...guest, expiresAt: Date.now() + 600_000 }];
  await signIn(page);

  await page.getByRole('textbox', { name: 'Manual entry' }).fill('912345678');
  await page.getByRole('button', { name: 'Use a Tresolva Brisk code' }).click();
  const code = page.getByRole('textbox', { name: 'Tresolva Brisk code' });
  await code.pressSequentially('ab3 9kx');
  await page.getByRole('button', { name: 'Connect', exact: true }).click();
  await expect(page.getByRole('alert')).toContainText(
    'Invalid or expired Tresolva Brisk ID or code.',
  );

  await code.clear();
  await code.pressSequentially('ab3 9kf');
  await expect(code).toHaveValue('AB3-9KF');
  await page.getByRole('button', { name: 'Connect', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'My devices' })).toBeHidden();
  const sent = lab.hands.received('POST', '/guest/sessions/912345678/verify');
  expect(sent.map(({ body }) => body)).toEqual([{ code: 'AB39KX' }, { code: 'AB39KF' }]);
});
