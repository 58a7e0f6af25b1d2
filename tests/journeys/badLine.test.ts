// A session finds its way by itself when an answer is lost, or the computer hangs up without a word.
import { expectBriefly, signIn } from './journey.ts';
import { expect, openSession, test } from './session.ts';

test('the host accepts while the viewer cannot hear it', async ({ page, lab, computer }) => {
  await computer.change({ autoAccept: false, consent: 'wait' });
  await signIn(page);
  await page.getByRole('button', { name: /^Lab computer/ }).click();
  await expect.poll(async () => (await computer.look()).asking).toHaveLength(1);
  // The poll has just seen one viewer asking; the empty default merely satisfies the type.
  const [viewerId = ''] = (await computer.look()).asking;

  // The order is the point: the line is cut before the computer accepts and mended after, so the
  // acceptance falls in the gap.
  const mend = lab.signalling.cut(viewerId);
  await computer.order({ name: 'decide', answer: 'accepted' });
  // Should the viewer ask again once it is back, the computer answers at once instead of waiting
  // for a decision.
  await computer.change({ consent: 'accept' });
  mend();
  await expect(page.getByText('Connected to Lab computer')).toBeVisible();
});

test('an administrator thinks longer than the line holds, and is asked once', async ({
  page,
  lab,
}) => {
  const { requests } = lab.signalling;
  requests.needApproval(true);
  await signIn(page);
  await page.getByRole('button', { name: /^Lab computer/ }).click();
  await expect.poll(() => requests.questions).toHaveLength(1);
  const [viewerId = ''] = requests.questions;
  const isOnline = () => lab.signalling.isOnline(viewerId);
  // The first cut comes and goes while the question is still open. Waiting for offline and then
  // online proves that the viewer really left and returned.
  const mendFirst = lab.signalling.cut(viewerId);
  await expect.poll(isOnline).toBe(false);
  mendFirst();
  await expect.poll(isOnline).toBe(true);

  const mend = lab.signalling.cut(viewerId);
  await expect.poll(isOnline).toBe(false);
  // Started while the viewer is away, but awaited after the line is mended, so the approval has to
  // find a viewer that comes back.
  const approved = requests.approve();
  mend();
  await approved;
  await expect(page.getByText('Connected to Lab computer')).toBeVisible();
  expect(requests.questions).toEqual([]);
});

test('the service loses the computer for a moment, and nobody notices', async ({
  page,
  lab,
  computer,
}) => {
  await openSession(page, 'mouseAndKeyboard');
  // An error in the service's log shows that a message went out during the gap; without waiting
  // for one, the line could be mended before anything was put to the test.
  const refusals = () =>
    lab.signalling.log.entries.filter(({ event }) => event === 'connection:error');
  const mend = lab.signalling.cut(computer.clientId);
  // The app asks at once whether the computer is still there, in several messages.
  await expect.poll(refusals).not.toHaveLength(0);
  mend();
  await expect.poll(() => lab.signalling.isOnline(computer.clientId)).toBe(true);
  await page.keyboard.type('a');
  await expect.poll(async () => (await computer.look()).texts.Notes).toBe('a');
});

test('the computer closes its channels', async ({ page, computer }) => {
  await openSession(page, 'mouseAndKeyboard');
  await expectBriefly(page, 'Reconnecting…', () => computer.order({ name: 'dropViewers' }));
  await expect(page.getByText('Connected to Lab computer')).toBeVisible();
  // Keys pressed before control is back may be lost, so typing is repeated until one arrives.
  // Several may get through, hence toContain and not toBe.
  await expect(async () => {
    await page.keyboard.type('a');
    expect((await computer.look()).texts.Notes).toContain('a');
  }).toPass();
});
