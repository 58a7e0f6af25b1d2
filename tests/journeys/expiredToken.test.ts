import { expect, signIn, test } from './journey.ts';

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
