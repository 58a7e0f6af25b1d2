/*
 * Plans a single failure at the service before the user acts, a dropped sign-in or a 503 for the
 * list of machines, then checks that the same action succeeds when repeated.
 */
import { TECHNICIAN } from '../../lab/service/seed.ts';
import { expect, expectSignedIn, expectSignedOut, sendSignIn, show, test } from './journey.ts';

test('a sign-in that the network loses says so, and works the next time', async ({ lab, page }) => {
  lab.hands.next('POST', '/auth/login', { drop: 'request' });
  await page.goto('/');
  await sendSignIn(page, TECHNICIAN);
  await expect(page.getByText('Connection error. Check your network.')).toBeVisible();
  await expectSignedOut(page);

  await sendSignIn(page, TECHNICIAN);
  await expectSignedIn(page);
});

test('a service in trouble costs nobody their list of machines', async ({ lab, page }) => {
  await page.goto('/');
  await expectSignedOut(page);
  // In front, the list would soon ask again by itself and take the button away.
  await show(page, 'hidden');
  // Planned before signing in, so it meets the list's first request; the one that Retry sends gets
  // a proper answer.
  lab.hands.next('GET', '/machines', { status: 503, text: 'Back soon', delay: 300 });
  await sendSignIn(page, TECHNICIAN);
  await expectSignedIn(page);
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByRole('button', { name: /^PC 2 / })).toBeVisible();
});
