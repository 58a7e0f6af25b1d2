/*
 * Checks the display order on its own, then the sheet inside the whole app against a fake service.
 * The clock is held, so the ten-second refreshes happen only when settle moves time on. The sheet
 * tests change the service's answers midway and then look at what the screen shows, which makes
 * the order of their steps matter.
 */
import { fireEvent, screen, within } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { ok } from '../../../../tests/unit/FakeService';
import { holdClock } from '../../../../tests/unit/holdClock';
import { answer, openSettings, shows } from '../../../../tests/unit/settingsPage';
import { press, settle } from '../../../../tests/unit/wholeApp';
import { sortSessionsForDisplay } from './loginOrder';

const LIST = 'GET /auth/sessions';
/**
 * Only the id 'own' marks this device. The shared default date leaves creation time without a say
 * unless a test gives one.
 */
const login = (id: string, deviceLabel?: string, createdAt = '2026-01-01') => ({
  id,
  deviceLabel,
  createdAt,
  isCurrent: id === 'own',
});
const BOTH = [login('own', 'Phone'), login('other', 'Tablet')];

holdClock();

/** Presses "Sign out" of the last login in the sheet. */
async function signOutLast() {
  // The row that opens the sheet is pressed under the same name, hence the last match. With both
  // logins listed the last button belongs to Tablet, as this device sorts first.
  const sheet = screen.getAllByLabelText('My sessions').at(-1);
  const button = sheet && within(sheet).getAllByRole('button', { name: 'Sign out' }).at(-1);
  if (button) await fireEvent.press(button);
  await settle();
}

test('this device first, then by name without case and accents, then the newest', () => {
  // 'c' has no label and sorts as "unknown". The three spellings of Zoe share one key, so the
  // February login leads and 'e' and 'f' keep their given order. The letter ø does not decompose
  // and lands after z.
  const logins = [
    login('e', 'Zoé'),
    login('g', 'ølen'),
    login('f', 'zoe'),
    login('c'),
    login('d', 'Zoe', '2026-02-01'),
    login('own', 'zz'),
    login('b', 'b'),
  ];
  const ids = sortSessionsForDisplay(logins, 'Unknown').map(({ id }) => id);
  expect(ids).toEqual(['own', 'b', 'c', 'd', 'e', 'f', 'g']);
});

test('what is no list is an error, until a refresh in the foreground brings one', async () => {
  // The array comes wrapped in an object here, which has to count as a failed load.
  const service = await openSettings({ [LIST]: ok({ sessions: BOTH }) });
  await press('My sessions');
  service.on(LIST, ok(BOTH));
  // A tick in the background asks nothing, so the error stays although the service now has a
  // proper list.
  AppState.currentState = 'background';
  await settle(10_000);
  expect(shows('Could not load your sessions.')).toBe(true);
  AppState.currentState = 'active';
  await settle(10_000);
  expect([shows('Could not load your sessions.'), shows('Tablet')]).toEqual([false, true]);
});

test('the list stands still under a question, and an ended login does not come back', async () => {
  const end = 'DELETE /auth/sessions/other';
  const service = await openSettings({ [end]: { status: 500 }, 'DELETE /auth/sessions/own': ok() });
  await press('My sessions');
  await answer(service, LIST, BOTH);
  await settle(10_000);
  await signOutLast();
  await answer(service, LIST, []);
  await settle(30_000);
  // Two calls are the load at opening and one refresh. The open question holds back further ones
  // for 30 seconds.
  expect(service.calls.filter((call) => call === LIST)).toHaveLength(2);

  // The question is already open, so this press sends the request, which fails with 500 and must
  // leave Tablet listed.
  await signOutLast();
  expect([shows(/^Could not sign out/), shows('Tablet')]).toEqual([true, true]);
  await press('OK');
  service.on(end, ok());
  // The service goes on naming the ended login, so its absence below is the sheet's own doing.
  service.on(LIST, ok(BOTH));
  await signOutLast();
  await signOutLast();
  await settle(10_000);
  expect([shows('Phone'), shows('Tablet')]).toEqual([true, false]);

  // Only this device's login is left; ending it has to lead to the sign-in screen.
  await signOutLast();
  await signOutLast();
  expect([shows('Settings'), shows('Sign in')]).toEqual([false, true]);
});
