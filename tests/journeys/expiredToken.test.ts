import type { Page } from '@playwright/test';
import { HOUR, MINUTE } from '../../lab/service/Clock.ts';
import { TECHNICIAN } from '../../lab/service/seed.ts';
import { expect, expectSignedOut, signIn, test } from './journey.ts';
import { press } from './session.ts';

test('calls that find the token expired share one refresh, and each is repeated once', async ({
  lab,
  page,
}) => {
  await signIn(page);
  await expect(page.getByRole('button', { name: /^PC 2 / })).toBeVisible();
  await lab.hands.waitFor('GET', '/organizations');
  // The list's own calls may find it out first: the new token comes only when both have been sent.
  const bothSent = Promise.withResolvers<void>();
  lab.hands.reset();
  lab.hands.next('POST', '/auth/refresh', { delay: bothSent.promise });
  lab.world.clock.forward(lab.world.accessTokenMs + 1000);

  // Opening a session asks for the user and for the organisations at the same moment.
  await page.getByRole('button', { name: /^PC 2 / }).click();
  await lab.hands.waitFor('GET', '/auth/me');
  await lab.hands.waitFor('GET', '/organizations');
  bothSent.resolve();

  const statuses = (path: string) => lab.hands.received('GET', path).map(({ status }) => status);
  await expect.poll(() => statuses('/auth/me')).toEqual([401, 200]);
  await expect.poll(() => statuses('/organizations')).toEqual([401, 200]);
  expect(lab.hands.received('POST', '/auth/refresh')).toHaveLength(1);
});

test('phones whose clocks are behind share themselves, and hear when they are let go', async ({
  lab: { world },
  page: phone,
  anotherPhone,
}) => {
  test.slow();
  const online = (page: Page) =>
    expect(page.getByText('Online, waiting for a connection')).toBeVisible();
  await signIn(phone);
  await press(phone, 'Open sharing for this phone');
  world.clock.forward(world.accessTokenMs + 1000);
  await press(phone, 'Start sharing');
  await online(phone);

  const code = {
    id: 'a code',
    code: '0123456789ABCDEF',
    label: null,
    accountId: world.accountOf(TECHNICIAN)?.id ?? '',
    organizationId: null,
    expiresAt: world.clock.now() + HOUR,
  };
  world.stationCodes.push(code);
  const station = await anotherPhone();
  await station.goto('/');
  await press(station, 'Set up as a client station');
  await station.getByRole('textbox', { name: 'Setup code' }).fill(code.code);
  await press(station, 'Set up this device');
  await expect(station.getByText('This device is managed by your technician')).toBeVisible();
  world.clock.forward(HOUR + MINUTE);
  await press(station, 'Start sharing');
  await online(station);
  const clientId = await station.getByText(/^\d{9}$/).innerText();
  await press(station, 'Stop sharing');

  Object.assign(world.machineOf(clientId) ?? {}, { stationSecretHash: null, credential: 'none' });
  await press(station, 'Start sharing');
  await expect(station.getByText('This device is no longer managed')).toBeVisible();
  await expect(station.getByText('Check your network')).toBeHidden();
  await press(station, 'Back to sign-in');
  await expectSignedOut(station);
});
