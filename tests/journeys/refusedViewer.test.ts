// A viewer whom the phone's user doesn't let in is told why.
import { askToConnect, consentPrompt, signInWith, startSharing } from './host.ts';
import { expect, test } from './journey.ts';
import { press } from './session.ts';

test.slow();

/** Runs in the page before the app. After `freezeTimers()` no timer fires, as in Android's background. */
function offerFreezing(): void {
  let isFrozen = false;
  // The flag is looked at when a timer fires, not when it is set, so timers that were already
  // running fall silent too. One that comes due while frozen is lost, not put off.
  const freezing = (set: typeof setInterval) => (act: () => void, ms?: number) =>
    set(() => isFrozen || act(), ms);
  // Both wrappers are made from the browser's own functions before either is replaced, so they
  // don't call themselves.
  Object.assign(window, {
    setTimeout: freezing(setTimeout),
    setInterval: freezing(setInterval),
    freezeTimers() {
      isFrozen = true;
    },
  });
}

test('declined, and unanswered while the timers are frozen', async ({
  page: viewer,
  anotherPhone,
  lab,
}) => {
  const phone = await anotherPhone();
  // An init script takes effect from the next page load on, so it has to be added before the app
  // is opened.
  await phone.addInitScript(offerFreezing);
  const clientId = await startSharing(phone);
  await signInWith(viewer);

  await askToConnect(viewer, clientId);
  await consentPrompt(phone).getByRole('button', { name: 'Decline' }).click();
  await expect(viewer.getByText('The connection was declined on the remote device.')).toBeVisible();
  await expect(consentPrompt(phone)).toBeHidden();

  // From here on the phone can't count the time itself, yet its question has to vanish when nobody
  // answers.
  await phone.evaluate('freezeTimers()');
  await press(viewer, 'Back to my devices');
  await askToConnect(viewer, clientId);
  await expect(consentPrompt(phone)).toBeVisible();
  // The viewer has to sit out the whole time allowed for an answer, which takes longer than an
  // expectation normally waits.
  await expect(viewer.getByText('No one accepted the connection in time.')).toBeVisible({
    timeout: 45_000,
  });
  await expect(consentPrompt(phone)).toBeHidden();
  await expect(phone.getByText('Online, waiting for a connection')).toBeVisible();
  // Each attempt gives exactly one answer, in this order, and the reason tells a refusal from
  // silence.
  await expect
    .poll(() => lab.hands.received('POST', '/sessions/consent').map(({ body }) => body))
    .toMatchObject([
      { accepted: false, reason: 'declined' },
      { accepted: false, reason: 'timeout' },
    ]);
});
