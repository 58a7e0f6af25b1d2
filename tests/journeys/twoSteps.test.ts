// An account with a second factor opens with the code of its authenticator app, and only with it.
import { TWO_STEP } from '../../lab/service/seed.ts';
import { expect, expectSignedIn, sendSignIn, test } from './journey.ts';

test('a wrong code can be corrected', async ({ page, context }) => {
  const mail = await context.newPage();
  // A code is good for half a minute, so it is read when it is needed.
  const code = async () => {
    await mail.goto('/mail');
    return mail.locator('.code', { hasText: TWO_STEP }).locator('b').innerText();
  };
  const wrong = (await code()) === '000000' ? '000001' : '000000';

  await page.goto('/');
  await sendSignIn(page, TWO_STEP);
  const field = page.getByRole('textbox', { name: 'Verification code' });
  await expect(field).toBeFocused();
  await page.keyboard.type(wrong);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alert')).toContainText('Invalid code');

  await field.fill(await code());
  await page.getByRole('button', { name: 'Verify' }).click();
  await expectSignedIn(page);
});
