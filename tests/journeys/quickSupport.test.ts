// Somebody without an account opens the quick-support edition and reads out what it shows.
import type { Page } from '@playwright/test';
import { TECHNICIAN } from '../../lab/service/seed.ts';
import { askToConnect, consentPrompt, expectPicture, signInWith } from './host.ts';
import { expect, test } from './journey.ts';
import { press } from './session.ts';

test.slow();
test.use({ actionTimeout: 30_000 });

/**
 * Waits until the phone is ready, then reads both as a person would. An ID shown as "123 456 789"
 * is returned as "123456789"; the code keeps its hyphen.
 */
async function readOut(phone: Page): Promise<{ id: string; code: string }> {
  await expect(phone.getByText('Waiting for the technician…')).toBeVisible();
  const id = await phone.getByText(/^\d{3} \d{3} \d{3}$/).innerText();
  return { id: id.replaceAll(' ', ''), code: await phone.getByText(/^\w{3}-\w{3}$/).innerText() };
}

async function enterCode(technician: Page, id: string, code: string): Promise<void> {
  await technician.getByRole('textbox', { name: 'Manual entry' }).fill(id);
  const field = technician.getByRole('textbox', { name: 'Tresolva Brisk code' });
  // After an earlier attempt the field may still be open. `isVisible()` answers at once instead of
  // waiting, so the button is pressed only when the field isn't there.
  if (!(await field.isVisible())) await press(technician, 'Use a Tresolva Brisk code');
  await field.fill(code);
  await press(technician, 'Connect');
}

test('only ID and code together let a technician in, and only until the session is ended', async ({
  page: technician,
  anotherPhone,
  lab,
}) => {
  const phone = await anotherPhone('quick-support');
  await phone.goto('/');
  const { id, code } = await readOut(phone);
  await signInWith(technician);
  const refusal = technician.getByText('Invalid or expired Tresolva Brisk ID or code.');

  // The ID alone leads to a demand for the code, not to a question on the phone.
  await askToConnect(technician, id);
  await expect(technician.getByText(/^This device requires a Tresolva Brisk code/)).toBeVisible();
  await press(technician, 'Back to my devices');
  // The code must be wrong for certain, so the other one is taken should the phone happen to show
  // AAA-AAA.
  await enterCode(technician, id, code === 'AAA-AAA' ? 'BBB-BBB' : 'AAA-AAA');
  await expect(refusal).toBeVisible();
  // A wrong code doesn't trouble the person: the phone goes on waiting, and no question appears on
  // it.
  await expect(phone.getByText('Waiting for the technician…')).toBeVisible();
  await expect(consentPrompt(phone)).toBeHidden();

  // As they come when pasted from a message: with the blanks that the phone shows, and one more.
  await enterCode(technician, id.replace(/\d{3}/g, '$& '), ` ${code}`);
  // Nobody has pressed anything on the phone: the right code takes the place of the consent.
  await expectPicture(technician);
  await expect(phone.getByRole('heading', { name: 'Technician connected' })).toBeVisible();
  await expect(phone.getByText(TECHNICIAN, { exact: true })).toBeVisible();

  await press(phone, 'End Tresolva Brisk');
  await expect(phone.getByText('Support session ended')).toBeVisible();
  await expect(technician.getByText('The person ended the support session')).toBeVisible();
  // The service must have dropped the session before the old code is tried again, or the attempt
  // could come too early to be refused.
  await expect.poll(() => lab.world.guestSessions).toEqual([]);
  await press(technician, 'Back to my devices');
  await enterCode(technician, id, code);
  await expect(refusal).toBeVisible();

  await press(phone, 'New session');
  // A new session gets a new ID, so what was read out before leads nowhere. `readOut` waits for
  // the phone to be ready again first.
  expect((await readOut(phone)).id).not.toBe(id);
  // The person's one press ended the session once, and starting another sent no second DELETE.
  expect(lab.hands.received('DELETE', '/guest/sessions/self')).toHaveLength(1);
});
