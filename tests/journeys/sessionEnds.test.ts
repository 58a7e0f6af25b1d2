// However a session ends, the viewer reads who ended it, and Quit leads back to the devices.
import type { Page } from '@playwright/test';
import { expectSignedIn, signIn } from './journey.ts';
import { expect, openSession, test } from './session.ts';

async function expectEnd(page: Page, title: string, text: string): Promise<void> {
  await expect(page.getByRole('heading', { name: title })).toBeVisible();
  await expect(page.getByText(text)).toBeVisible();
  await page.getByRole('button', { name: 'Quit' }).click();
  await expectSignedIn(page);
}

test('the host refuses the session', async ({ page, computer }) => {
  await computer.change({ autoAccept: false, consent: 'wait' });
  await signIn(page);
  await page.getByRole('button', { name: /^Lab computer/ }).click();
  await expect(page.getByText('Waiting for someone to accept on the remote device…')).toBeVisible();
  await expect.poll(async () => (await computer.look()).asking).toHaveLength(1);
  await computer.order({ name: 'decide', answer: 'declined' });
  await expectEnd(page, 'Connection failed', 'The connection was declined on the remote device.');
});

test('the host ends the session', async ({ page, computer }) => {
  await openSession(page, 'nothing');
  // The way out comes back by itself.
  await page.getByRole('button', { name: 'Hide toolbars' }).click();
  await computer.order({ name: 'endSessions' });
  await expectEnd(
    page,
    'The host ended the session',
    'The session was ended on the remote device.',
  );
});

test('the owner revokes the access', async ({ page, lab, computer }) => {
  await openSession(page, 'nothing');
  lab.signalling.requests.terminate(computer.clientId);
  await expectEnd(
    page,
    'Access revoked by the device owner',
    'You can no longer connect to this device. Contact its owner.',
  );
});
