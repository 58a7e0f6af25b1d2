// A new user signs up, and stays signed in until they sign out.
import { expectSignedIn, expectSignedOut, sendSignIn, signOut, test } from './journey.ts';

const EMAIL = 'robin@example.org';
const CHOSEN = 'Harbour-Light-7';

test('an account outlives its sessions, and a session outlives the app', async ({ page }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'Create an account' }).click();
  await page.getByRole('textbox', { name: 'First name' }).fill('Robin');
  await page.keyboard.press('Enter');
  await page.keyboard.type(EMAIL);
  await page.keyboard.press('Enter');
  await page.keyboard.type(CHOSEN);
  await page.keyboard.press('Enter');
  await page.keyboard.type(CHOSEN);
  await page.getByText('I accept the', { exact: true }).click();
  await page.getByRole('button', { name: 'Create my account' }).click();
  await expectSignedIn(page);

  await signOut(page);
  await sendSignIn(page, EMAIL, CHOSEN);
  await expectSignedIn(page);
  await page.reload();
  await expectSignedIn(page);

  await signOut(page);
  await page.reload();
  await expectSignedOut(page);
});
