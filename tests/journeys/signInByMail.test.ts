// Whoever has no password at hand signs in with a link from their e-mails.
import type { Page } from '@playwright/test';
import { TECHNICIAN } from '../../lab/service/seed.ts';
import { expect, expectSignedIn, signOut, test } from './journey.ts';

async function askForLink(page: Page) {
  await page.getByRole('textbox', { name: 'Email address' }).fill(TECHNICIAN);
  await page.getByRole('button', { name: 'Get a magic link by email' }).click();
  await expect(page.getByRole('heading', { name: 'Link sent' })).toBeVisible();
}

test('an e-mailed link signs in, and each link is used once', async ({ page, lab }) => {
  const newestLink = () => lab.mail.latest(TECHNICIAN, 'sign-in')?.link ?? '';
  // As Android hands a link to the running app.
  const open = (link: string) =>
    page.evaluate(`tresolva.play.link(${JSON.stringify(link.replace('http:', 'https:'))})`);

  await page.goto('/');
  await askForLink(page);
  await page.goto('/mail');
  await page.getByRole('link', { name: 'Sign in' }).click();
  await expectSignedIn(page);
  await signOut(page);

  const first = newestLink();
  await open(first);
  await askForLink(page);
  const second = newestLink();
  await open(second);
  await expectSignedIn(page);
  const used = lab.hands.received('POST', '/auth/magic-link/verify').map(({ body }) => body.token);
  expect(used).toEqual([first, second].map((link) => new URL(link).searchParams.get('token')));
});
