/*
 * Drives the settings page as a user would, by pressing, typing and reading its texts, against a
 * fake service whose replies are set per route. The tests follow the second factor through being
 * turned on and off, and through refusals, lost answers and unreadable replies. A reply can be
 * exchanged in the middle of a test with `service.on`, which has to happen before the press that
 * asks for it.
 */
import { setStringAsync } from 'expo-clipboard';
import { ok } from '../../../../tests/unit/FakeService';
import { holdClock } from '../../../../tests/unit/holdClock';
import { comeBack, openSettings, shows, type } from '../../../../tests/unit/settingsPage';
import { press, settle } from '../../../../tests/unit/wholeApp';

// No real clipboard is touched; the first test decides per copy whether it succeeds or is refused.
jest.mock('expo-clipboard', () => ({ setStringAsync: jest.fn() }));

const STATUS = 'GET /auth/2fa/status';
const SETUP = 'POST /auth/2fa/setup';
const ENABLE = 'POST /auth/2fa/enable';
const DISABLE = 'POST /auth/2fa/disable';
/**
 * The picture is given inline as a data address, which the page accepts; the second test offers a
 * web address instead.
 */
const OFFER = ok({ qrCodeUrl: 'data:image/png;base64,AA==', secret: 'SECRET' });

holdClock();

/**
 * The blanks around the default code show that white space is removed before sending. The pattern
 * fits the buttons for turning on and for turning off.
 */
async function confirm(code = ' 1234 ') {
  await type('Verification code', code);
  await press(/^Confirm and turn/);
}

test('recovery codes outlast a new token, and are "copied" only when they were', async () => {
  const codes = ok({ recoveryCodes: ['one', 'two'] });
  const service = await openSettings({ [SETUP]: OFFER, [ENABLE]: codes });
  await press('Turn on 2FA');
  jest.mocked(setStringAsync).mockResolvedValueOnce(true);
  await press('Copy');
  expect(shows('Copied')).toBe(true);
  await confirm();
  // The code went out without its blanks, and the setup key has made way for the recovery codes.
  expect([service.last(ENABLE).body, shows('SECRET')]).toEqual([{ code: '1234' }, false]);
  // The second tap of an impatient hand.
  await press('I saved my codes');
  expect(shows('one')).toBe(true);

  // From here on the service says that the factor is on. Coming back to the app must not replace
  // the codes with the plain status.
  service.on(STATUS, ok({ enabled: true }));
  await comeBack(service);
  jest.mocked(setStringAsync).mockRejectedValueOnce(new Error('refused'));
  await press('Copy');
  expect(setStringAsync).toHaveBeenLastCalledWith('one\ntwo', { android: { isSensitive: true } });
  expect([shows('Copied'), shows(/^Something went wrong/)]).toEqual([false, true]);
  // The same button did nothing right after the codes appeared; after a second it works.
  await settle(1000);
  await press('I saved my codes');
  expect([shows('one'), shows('Status: On')]).toEqual([false, true]);
});

test('a web address for a QR code and a reply without codes are errors', async () => {
  const outside = ok({ qrCodeUrl: 'https://example.org/qr', secret: 'SECRET' });
  const service = await openSettings({ [SETUP]: outside, [ENABLE]: ok({}) });
  await press('Turn on 2FA');
  // The refused setup must not show the key either, although the reply contained one.
  expect([shows('SECRET'), shows(/^Invalid code/)]).toEqual([false, true]);

  service.on(SETUP, OFFER);
  service.on(STATUS, ok({ enabled: true }));
  await press('Turn on 2FA');
  await confirm();
  // The codes are missing, but the factor is on at the service, and the page has to show both.
  expect([shows(/^Something went wrong/), shows('Status: On')]).toEqual([true, true]);
});

test('each refusal of turning it off has its words, and the step stays', async () => {
  const service = await openSettings({ [STATUS]: ok({ enabled: true }) });
  await press('Turn off 2FA');
  // The successful reply has to be the last, because it ends the step. The rounds before it type
  // into the same step, and would find no field if a refusal had closed it.
  for (const [reply, text] of [
    [{ status: 409, body: { code: 'SECOND_FACTOR_LAST_TOTP' } }, /Add another method/],
    [{ status: 400 }, /^Invalid code/],
    [{ status: 500 }, /^Something went wrong/],
    ['unreachable', /^Connection error/],
    [ok(), 'Status: Off'],
  ] as const) {
    service.on(DISABLE, reply);
    // Whoever has lost the authenticator has only a recovery code.
    await confirm(' K7MQV-2RXWT ');
    // The text stands on both sides so that a failure names the reply it belongs to.
    expect([text, shows(text)]).toEqual([text, true]);
  }
  expect(service.last(DISABLE).body).toEqual({ code: 'K7MQV-2RXWT' });
});

test('a status that is refused with every token is not asked for without a pause', async () => {
  let renewals = 0;
  const service = await openSettings({ [STATUS]: { status: 401 } });
  // The original is kept to pass the calls on. The wrapper runs before every request, so each
  // renewal hands out a token not seen before.
  const { fetch } = global;
  global.fetch = (url, options) => {
    renewals += 1;
    service.on('POST /auth/refresh', ok({ accessToken: `another ${renewals}`, refreshToken: 'r' }));
    return fetch(url, options);
  };
  await press('Retry');
  await settle(5000);
  // If each new token led straight to another reading, refusal and renewal would chase one
  // another; fewer than six readings may happen in all.
  expect(service.calls.filter((call) => call === STATUS).length).toBeLessThan(6);
});

test('a status that could not be read says so, and can be asked for again', async () => {
  const service = await openSettings({ [STATUS]: 'unreachable' });
  // A failed reading must not look like one that is still under way.
  expect(shows('Loading…')).toBe(false);
  service.on(STATUS, ok({ enabled: true }));
  await press('Retry');
  expect(shows('Status: On')).toBe(true);
});

test('a factor that was turned on by a call whose answer was lost shows as on', async () => {
  const service = await openSettings({ [SETUP]: OFFER, [ENABLE]: { status: 504 } });
  await press('Turn on 2FA');
  await confirm();
  // After a 504 nobody knows whether the factor was turned on, so the key stays for another try.
  expect(shows('SECRET')).toBe(true);
  // `ENABLE` still answers 504, so it is the status that takes the page out of the setup step.
  service.on(STATUS, ok({ enabled: true }));
  await confirm();
  expect([shows('SECRET'), shows('Status: On')]).toEqual([false, true]);
});
