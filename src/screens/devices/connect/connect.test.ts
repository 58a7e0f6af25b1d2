import {
  formatGuestCodeInput,
  normalizeGuestCodeInput,
  parseQrConnectPayload,
} from './connectCodes';
import { EMPTY_FORM, manualConnectMode, toggleField, typeId } from './connectForm';

test.each([
  [' zqr://connect/123456789\n', '123456789'],
  ['zqr://connect/12345678', null],
  ['zqr://connect/1234567890', null],
  ['zqr://connect/123456789/x', null],
  ['ZQR://connect/123456789', null],
  ['zqr://client-station/123456789', null],
  [undefined, null],
])('the scanned text %j names %s', (text, clientId) => {
  expect(parseQrConnectPayload(text)).toBe(clientId);
});

test.each([
  ['ab3 9kf', 'AB39KF', 'AB3-9KF'],
  ['ab3-', 'AB3', 'AB3'],
  ['é1-2 3é4', '1234', '123-4'],
  ['ABCDEFGH', 'ABCDEF', 'ABC-DEF'],
  ['AB\u0663 9\u06F0\u09E8', 'AB3902', 'AB3-902'],
])('the guest code typed as %s is sent as %s and shown as %s', (typed, sent, shown) => {
  expect(normalizeGuestCodeInput(typed)).toBe(sent);
  expect(formatGuestCodeInput(sent)).toBe(shown);
});

test.each([
  ['907353456', false, '9073534561', '1'],
  ['907353456', false, '1907353456', '1'],
  ['907353456', false, '9073599453456', '9945'],
  ['907353456', false, '907353456123 456 789', '123456789'],
  ['907353456', false, '90735345', '90735345'],
  ['907353456', false, '123 456 789 ', '123456789'],
  ['907353456', true, '9073534561', '907353456'],
  ['', false, '1', '1'],
  ['', false, 'ID: 100-200-300', '100200300'],
  ['907353456', false, '907353456100-200-300', '100200300'],
])('an ID %s, typed: %s, that becomes %s is now %s', (hostId, isTyped, text, now) => {
  expect(typeId({ hostId, isTyped }, text)).toEqual({ hostId: now, isTyped: true });
});

test.each([
  [true, 'AB3', false, '', 'guest'],
  [true, '', false, '', 'plain'],
  [false, '', true, 'secret', 'unattended'],
  [false, '', true, '', 'plain'],
  [false, 'AB3', false, 'secret', 'plain'],
] as const)(
  'guest field open %s with "%s", password field open %s with "%s": %s',
  (showGuestCode, guestCode, showUnattended, unattendedPassword, mode) => {
    const fields = { showGuestCode, guestCode, showUnattended, unattendedPassword };
    expect(manualConnectMode(fields)).toBe(mode);
  },
);

test('opening one field closes the other and forgets what it held', () => {
  const open = toggleField({ ...EMPTY_FORM, hostId: '1', toolsOnly: true }, 'unattended');
  const typed = { ...open, password: 'secret', passwordShown: true, error: 'wrong' };
  const next = { ...EMPTY_FORM, hostId: '1', toolsOnly: true, open: 'guest' };
  expect(toggleField(typed, 'guest')).toEqual(next);
  expect(toggleField(typed, 'unattended')).toEqual({ ...next, open: null });
});
