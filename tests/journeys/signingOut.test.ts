import { expect, expectSignedOut, signIn, test } from './journey.ts';

test('a guest code that is accepted during the sign-out opens no session', async ({
  lab,
  page,
}) => {
  const [check, signOut] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
  const verify = '/guest/sessions/111111111/verify';
  lab.hands.next('POST', verify, { json: { guestToken: 'g' }, delay: check.promise });
  lab.hands.next('POST', '/auth/logout', { delay: signOut.promise });
  await signIn(page);
  await page.getByRole('button', { name: 'Use a Tresolva Brisk code' }).click();
  await page.getByLabel('Manual entry (9-digit ID)').fill('111111111');
  await page.getByRole('textbox', { name: 'Tresolva Brisk code' }).fill('AB39KF');
  await page.getByRole('button', { name: 'Connect', exact: true }).click();
  await lab.hands.waitFor('POST', verify);

  await page.getByRole('button', { name: 'Sign out' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click();
  await lab.hands.waitFor('POST', '/auth/logout');
  const answered = page.waitForEvent('requestfinished', (call) => call.url().endsWith(verify));
  check.resolve();
  await answered;
  await expect(page.getByRole('progressbar', { name: 'Loading' })).toBeVisible();
  signOut.resolve();
  await expectSignedOut(page);
  expect(lab.hands.received('POST', '/turn/config')).toEqual([]);
});
