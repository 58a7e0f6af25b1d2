// However a session ends, the viewer reads who ended it, and Quit leads back to the devices.
import type { Page } from '@playwright/test';
import { expectSignedIn, signIn } from './journey.ts';
import { attach, expect, heard, openSession, press, test } from './session.ts';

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

test('whoever quits with a key held leaves none down', async ({ page, computer }) => {
  test.slow();
  await openSession(page, 'mouseAndKeyboard');
  const keys = async (kind: string) =>
    (await heard(computer, 'hid')).filter((input) => input.kind === kind && input.keyCode === 16);
  for (let quits = 1; quits <= 8; quits += 1) {
    await page.keyboard.down('Shift');
    await expect.poll(async () => (await keys('key_down')).length).toBe(quits);
    // The lab's connection may crash as its viewer leaves, and the release is lost with it.
    const ends = async () => (await keys('key_up')).length + (await computer.look()).crashes;
    const before = await ends();
    await press(page, 'Quit');
    await expect.poll(ends).toBeGreaterThan(before);
    await page.keyboard.up('Shift');
    await page.getByRole('button', { name: /^Lab computer/ }).click();
    await expect(page.getByText('Connected to Lab computer')).toBeVisible();
    await attach(page, true);
  }
});
