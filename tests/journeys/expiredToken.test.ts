import { expect, signIn, test } from './journey.ts';

test('calls that find the token expired share one refresh, and each is repeated once', async ({
  lab,
  page,
}) => {
  await signIn(page);
  await expect(page.getByRole('button', { name: /^PC 2 / })).toBeVisible();
  lab.world.clock.forward(lab.world.accessTokenMs + 1000);
  lab.hands.reset();

  // Opening a session asks for the user and for the organisations at the same moment.
  await page.getByRole('button', { name: /^PC 2 / }).click();
  await lab.hands.waitFor('GET', '/auth/me', 2);
  await lab.hands.waitFor('GET', '/organizations', 2);

  const statuses = (path: string) => lab.hands.received('GET', path).map(({ status }) => status);
  await expect.poll(() => statuses('/auth/me')).toEqual([401, 200]);
  await expect.poll(() => statuses('/organizations')).toEqual([401, 200]);
  expect(lab.hands.received('POST', '/auth/refresh')).toHaveLength(1);
});
