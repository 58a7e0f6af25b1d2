// A neighbour gave the password of their computer away. Their account owns it, so they will hear of
// the visit, and the technician is asked first.
import { NEIGHBOUR } from '../../lab/service/seed.ts';
import { expect, signIn, test } from './journey.ts';

test("nobody enters somebody else's computer unasked", async ({ page, lab }) => {
  await signIn(page);
  await page.getByRole('textbox', { name: 'Manual entry' }).fill(NEIGHBOUR.clientId);
  await page.getByRole('button', { name: 'Use unattended access' }).click();
  await page.getByRole('textbox', { name: 'Unattended access password' }).fill(NEIGHBOUR.password);
  const question = page.getByRole('dialog', { name: "Connect to someone else's device?" });
  const sent = () =>
    lab.hands
      .received('POST', `/machines/client/${NEIGHBOUR.clientId}/unattended/verify`)
      .map(({ body, status }) => [body.acknowledged ?? false, status]);

  await page.getByRole('button', { name: 'Connect', exact: true }).click();
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(question).toBeHidden();
  expect(sent()).toEqual([[false, 409]]);
  expect(lab.mail.latest(NEIGHBOUR.email)).toBeFalsy();

  await page.getByRole('button', { name: 'Connect', exact: true }).click();
  await question.getByRole('button', { name: 'Notify the owner and connect' }).click();
  await expect(page.getByRole('heading', { name: 'My devices' })).toBeHidden();
  expect(sent()).toEqual([
    [false, 409],
    [false, 409],
    [true, expect.any(Number)],
  ]);
  expect(lab.mail.latest(NEIGHBOUR.email)?.subject).toContain('password of your computer');
});
