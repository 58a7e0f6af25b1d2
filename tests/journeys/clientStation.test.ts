// The life of a client station: prepared, enrolled, helped, unlocked by its technician, and let go.
import type { Page } from '@playwright/test';
import { makeTotpSecret, usableCode } from '../../lab/service/oneTimeCodes.ts';
import { CLINIC_ID, PASSWORD, TECHNICIAN } from '../../lab/service/seed.ts';
import { askToConnect, consentPrompt, expectPicture, signInWith } from './host.ts';
import { expect, expectSignedIn, expectSignedOut, show, test } from './journey.ts';
import { press } from './session.ts';

async function unlock(station: Page): Promise<void> {
  await press(station, 'Show my devices');
  await station.getByRole('textbox', { name: 'Email address' }).fill(TECHNICIAN);
  await station.getByRole('textbox', { name: 'Password' }).fill(PASSWORD);
  await press(station, 'Unlock');
}

test('a device becomes a client station, and ceases to be one', async ({
  page: owner,
  anotherPhone,
  lab,
}) => {
  test.slow();
  await signInWith(owner);
  await press(owner, 'Prepare a client station');
  const sheet = owner.getByRole('dialog', { name: 'Prepare a client station' });
  await sheet.getByRole('textbox', { name: 'Name (optional)' }).fill('Reception');
  await sheet.getByRole('radio', { name: 'Northwind Clinic' }).click();
  await press(owner, 'Create code');
  await expect(sheet.getByRole('img', { name: 'Setup code' })).toBeVisible();
  await expect(sheet.getByText(/^Reception — valid until/)).toBeVisible();
  const code = await sheet.getByText(/^\w{4}(-\w{4}){3}$/).innerText();
  await sheet.getByRole('button', { name: 'Close' }).last().click();

  const station = await anotherPhone();
  await station.goto('/');
  await press(station, 'Set up as a client station');
  await station.getByRole('textbox', { name: 'Setup code' }).fill('0000-0000-0000-0000');
  await press(station, 'Set up this device');
  await expect(station.getByRole('alert')).toContainText('This code is invalid');
  await station.getByRole('textbox', { name: 'Setup code' }).fill(code.toLowerCase());
  await press(station, 'Set up this device');
  await expect(station.getByText('This device is managed by your technician')).toBeVisible();

  await press(station, 'Start sharing');
  await expect(station.getByText('Online, waiting for a connection')).toBeVisible();
  const clientId = await station.getByText(/^\d{9}$/).innerText();
  expect(lab.world.machineOf(clientId)?.organizationId).toBe(CLINIC_ID);
  await askToConnect(owner, clientId);
  await consentPrompt(station).getByRole('button', { name: 'Accept' }).click();
  await expectPicture(owner);

  await press(station, 'Settings');
  await unlock(station);
  const countdown = station.getByText(/^Technician session — time left/);
  await expect(countdown).toContainText(/1[45]:\d\d/);
  await press(station, 'Open my devices');
  await expectSignedIn(station);
  await show(station, 'hidden');
  // As on a phone, time passes while the timers sleep.
  await station.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 30_000;
  });
  await show(station, 'visible');
  await expect(countdown).toBeHidden();
  await expect(station.getByRole('heading', { name: 'My devices' })).toBeHidden();
  await press(station, 'Settings');
  await expect(station.getByText('because the app stayed in the background')).toBeVisible();

  // Meanwhile the account has got a second factor.
  const secondFactor = { secret: makeTotpSecret(), lastStep: 0, recoveryHashes: [] };
  Object.assign(lab.world.accountOf(TECHNICIAN) ?? {}, { secondFactor });
  await unlock(station);
  await expect(station.getByText('Enter your two-step verification code.')).toBeVisible();
  await station
    .getByRole('textbox', { name: 'Verification or recovery code' })
    .fill(usableCode(secondFactor, lab.world.clock.now()));
  await station.keyboard.press('Enter');

  await press(station, 'Leave client station mode');
  await station
    .getByRole('dialog')
    .getByRole('button', { name: 'Leave client station mode' })
    .click();
  await expectSignedOut(station);
  expect(lab.world.machineOf(clientId)?.stationSecretHash).toBeNull();
  // Nobody goes on watching a device that is no longer looked after.
  await expect.poll(() => lab.signalling.isOnline(clientId)).toBe(false);
  await expect(owner.getByText(/^Connected to/)).toBeHidden();
});
