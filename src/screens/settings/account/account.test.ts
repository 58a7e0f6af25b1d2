/*
 * Plays the account section through the whole app against a fake service. Each test opens the
 * settings with prepared answers, presses and types by visible label, and then looks at the screen
 * and often at the last request. An answer can be fixed, held until the test gives it, or
 * 'unreachable' for one that is lost. Answers are swapped between presses, so the order of these
 * steps matters.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { ok } from '../../../../tests/unit/FakeService';
import { holdClock } from '../../../../tests/unit/holdClock';
import {
  answer,
  button,
  comeBack,
  openSettings,
  shows,
  type,
} from '../../../../tests/unit/settingsPage';
import { press, settle } from '../../../../tests/unit/wholeApp';

const ME = 'GET /auth/me';
const DELETE = 'POST /users/me/delete-request';

holdClock();

test('an address is verified by one mail, and changed only to another real one', async () => {
  const [resend, change] = ['POST /auth/verify-email/resend', 'POST /auth/email-change'];
  const service = await openSettings({
    [ME]: ok({ email: 'robin@example.org', emailVerified: false }),
    [resend]: ok(),
    [change]: { status: 409 },
  });
  await press(/^Email not verified/);
  await press('OK');
  // The row may still be there, but no longer as a button, so a second mail cannot be asked for.
  expect(screen.queryByRole('button', { name: /^Email not verified/ })).toBeNull();

  await press('Email address');
  await type('Current password', ' secret');
  // In turn: the account's own address in other case, a blank inside, two at signs, and a domain
  // without a dot.
  for (const address of [' Robin@Example.org ', 'a b@example.org', 'a@b@c.org', 'a@example']) {
    await type('New email address', address);
    expect(button('Send confirmation link')).toBeDisabled();
  }
  // The blanks around the address are cut off before it is sent; the one in front of the password
  // must stay.
  await type('New email address', ' new@example.org ');
  await press('Send confirmation link');
  const sent = { newEmail: 'new@example.org', currentPassword: ' secret', locale: 'en' };
  expect([service.last(change).body, shows(/already used/)]).toEqual([sent, true]);

  // Cancelling keeps the typed address and drops the password.
  await press('Cancel');
  await press('Email address');
  expect(screen.getByLabelText('New email address')).toHaveDisplayValue(/new@example/);
  expect(screen.getByLabelText('Current password')).toHaveDisplayValue('');
});

test('a password is changed as asked; an account without one is offered a link', async () => {
  const [change, reset] = ['POST /auth/password', 'POST /auth/password-reset'];
  const service = await openSettings({ [change]: { status: 401 }, [reset]: ok() });
  await press('Password');
  await type('Current password', 'old');
  await type('New password', 'Abcdefg-12');
  // One character short of the new password, so saving must stay disabled.
  await type('Confirm new password', 'Abcdefg-1');
  expect(button('Change password')).toBeDisabled();
  await type('Confirm new password', 'Abcdefg-12');
  // The switch starts on; this press turns it off, which is sent as `keepOtherSessions: true`.
  await fireEvent.press(screen.getByRole('switch', { name: 'Sign out my other devices' }));
  await press('Change password');
  const sent = { currentPassword: 'old', newPassword: 'Abcdefg-12', keepOtherSessions: true };
  expect([service.last(change).body, shows(/password is incorrect/)]).toEqual([sent, true]);

  // The profile still claims a password, so this refusal alone must bring the row that has a link
  // sent.
  service.on(change, { status: 400, body: { code: 'NO_PASSWORD_SET' } });
  await press('Change password');
  await press('Password');
  expect(service.last(reset).body).toEqual({ email: 'robin@example.org', locale: 'en' });
});

test('a password that was changed although the answer was lost is changed, whoever asks again', async () => {
  const change = 'POST /auth/password';
  const service = await openSettings({ [change]: 'unreachable' });
  await press('Password');
  await type('Current password', 'old');
  await type('New password', 'Abcdefg-12');
  await type('Confirm new password', 'Abcdefg-12');
  await press('Change password');
  expect(shows(/^The change failed/)).toBe(true);

  // From here the test answers by hand. The first 401 leads to a renewed token and a repeated
  // request; the second then counts as a wrong current password. That makes the panel try once
  // more, with the new password as the current one.
  service.hold(change);
  await press('Change password');
  // The token is renewed first, in case that it was refused.
  for (const _ of ['held', 'renewed']) {
    service.last(change).answer({ status: 401 });
    await settle();
  }
  expect(service.last(change).body).toMatchObject({ currentPassword: 'Abcdefg-12' });
  // The service finds the new password in place already, which proves that the lost change was
  // made, so it shows as a success.
  service.last(change).answer({ status: 400, body: { code: 'SAME_PASSWORD' } });
  await settle();
  expect([shows('Password changed'), shows(/incorrect/)]).toEqual([true, false]);
});

test('a deletion tells why it is refused, and no older profile hides that it is scheduled', async () => {
  const service = await openSettings({ [ME]: 'held' });
  await answer(service, ME, { hasPassword: false });
  await press('Delete my account');
  await press('Delete my account');
  await type('Type SUPPRIMER to confirm', '  ');
  expect(button('Delete permanently')).toBeDisabled();
  await type('Type SUPPRIMER to confirm', 'supprimer ');
  // A 401 has two meanings here. If it remains after the token was renewed, the keyword was wrong;
  // if the renewal cannot be reached, the cause is open and the general failure shows. The 409 is
  // told as it is.
  for (const [status, renewal, text] of [
    [401, ok({ accessToken: 'b', refreshToken: 'r' }), /^Type SUPPRIMER exactly/],
    [401, 'unreachable', /^Request failed/],
    [409, 'unreachable', /^You own an organization/],
  ] as const) {
    service.on(DELETE, { status });
    service.on('POST /auth/refresh', renewal);
    await press('Delete permanently');
    // The pattern stands beside the result so that a failing round names the text it missed.
    expect([text, shows(text)]).toEqual([text, true]);
  }
  // The keyword is sent as typed, with its small letters and its trailing blank.
  expect(service.last(DELETE).body).toEqual({ keyword: 'supprimer ', locale: 'en' });

  // Coming back starts another read of the profile, which is still held while the deletion
  // succeeds. Its answer knows no date and arrives last, yet the date must stay.
  await comeBack(service);
  service.on(DELETE, ok({ deleteAfter: '2027-03-04T12:00:00Z' }));
  await press('Delete permanently');
  await answer(service, ME, { hasPassword: false });
  // The day is left open because noon UTC on the 4th is already the 5th in the easternmost time
  // zones.
  expect(shows(/^Deletion scheduled for March \d, 2027$/)).toBe(true);
});

test('a deletion whose answer lacks the date tells it all the same', async () => {
  const service = await openSettings({ [DELETE]: ok({}) });
  await press('Delete my account');
  await press('Delete my account');
  await type('Confirm with your password', 'secret');
  // Set only once the page is open, so the date can come only from a later read of the profile.
  service.on(ME, ok({ deleteAfter: '2027-03-04T12:00:00Z' }));
  await press('Delete permanently');
  expect(shows(/will be deleted on March \d, 2027/)).toBe(true);
});

test('a deletion whose answer was lost shows as scheduled all the same', async () => {
  const service = await openSettings({ [DELETE]: 'unreachable' });
  await press('Delete my account');
  await press('Delete my account');
  await type('Confirm with your password', 'secret');
  // The request itself stays unreachable; the date in the profile must win over the failure text.
  service.on(ME, ok({ deleteAfter: '2027-03-04T12:00:00Z' }));
  await press('Delete permanently');
  expect([shows(/^Deletion scheduled/), shows(/^Request failed/)]).toEqual([true, false]);
});

test('signing out everywhere says when it failed, also to a user who was thrown out', async () => {
  const service = await openSettings({ 'POST /auth/logout-all': 'unreachable' });
  // The first press opens the question and the second confirms it, as both buttons bear the same
  // label.
  await press('Sign out everywhere');
  await press('Sign out everywhere');
  expect([shows(/no device was signed out/), shows('Settings')]).toEqual([true, true]);

  await press('OK');
  // Now the renewal is refused too, which ends the session: the notice must still show along with
  // the sign-in screen.
  service.on('POST /auth/logout-all', { status: 401 });
  service.on('POST /auth/refresh', { status: 401 });
  await press('Sign out everywhere');
  await press('Sign out everywhere');
  expect([
    shows(/no device was signed out/),
    shows('Your session has expired. Sign in again.'),
  ]).toEqual([true, true]);
});
