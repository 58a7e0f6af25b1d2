import { ApiError } from '#/api/ApiError';
import { failureOf, wasAnswered } from './failures';
import { secondFactorOffer } from './secondFactorOffer';
import { signUpFault } from './signUpRules';
import { minutesLeft } from './useLockoutCountdown';

const refused = (status: number, details = {}) => new ApiError(status, '', details);
const offline = new TypeError('Network request failed');

test.each([
  ['password', refused(401), 'login.errInvalid'],
  ['password', refused(401, { attemptsRemaining: 0 }), 'login.errInvalid', 0],
  ['password', refused(403, { attemptsRemaining: 2 }), 'login.errLocked'],
  ['password', refused(409), 'login.errNetwork'],
  ['password', offline, 'login.errNetwork'],
  ['secondFactor', refused(401, { attemptsRemaining: 4 }), 'login.twofa.errInvalid', 4],
  ['secondFactor', refused(403), 'login.twofa.errLocked'],
  ['link', refused(401, { attemptsRemaining: 4 }), 'login.errMagicLinkInvalid'],
  ['link', refused(403), 'login.errLocked'],
  ['signUp', refused(409), 'signup.errEmailExists'],
  ['signUp', refused(403, { retryAfterMinutes: 3 }), 'login.errNetwork'],
] as const)('by %s, %p reads %s', (road, error, text, attemptsRemaining = undefined) => {
  expect(failureOf(road, error)).toEqual({ complaint: { text, attemptsRemaining } });
});

test.each(['password', 'link', 'secondFactor'] as const)('by %s, a lock tells its time', (road) => {
  expect(failureOf(road, refused(403, { retryAfterMinutes: 0 }))).toEqual({ lockedMinutes: 0 });
});

test('a refusal and an unreadable reply are answers, a failed connection is none', () => {
  expect([refused(500), new SyntaxError(), offline].map(wasAnswered)).toEqual([true, true, false]);
});

test.each([
  [[], 'app', false],
  [['totp', 'webauthn', 'recovery'], 'app', true],
  [['webauthn', 'recovery'], 'recovery', true],
  [['recovery'], 'recovery', false],
  [['webauthn'], null, true],
] as const)('the second factors %j ask for: %s', (methods, code, securityKey) => {
  expect(secondFactorOffer(methods)).toEqual({ code, securityKey });
});

test.each([
  [' robin@mail.example.org ', 'Lighthouse-42', 'Lighthouse-42', null],
  ['robin@example', 'Lighthouse-42', 'Lighthouse-42', 'signup.errEmailInvalid'],
  ['robin@@example.org', 'Lighthouse-42', 'Lighthouse-42', 'signup.errEmailInvalid'],
  ['ro bin@example.org', 'weak', 'weak', 'signup.errEmailInvalid'],
  ['robin@example.org', 'weak', 'other', 'signup.errPasswordShort'],
  ['robin@example.org', 'Lighthouse-42', 'Lighthouse-42 ', 'signup.errPasswordMismatch'],
])('signing up as "%s" with "%s" and "%s": %s', (email, password, confirmation, fault) => {
  expect(signUpFault({ email, password, confirmation })).toBe(fault);
});

test.each([
  [180_000, 3],
  [120_001, 3],
  [120_000, 2],
  [1, 1],
  [0, 0],
  [-5000, 0],
])('%d ms before the end of a lock, %d minutes are left', (ms, minutes) => {
  expect(minutesLeft(1_000_000 + ms, 1_000_000)).toBe(minutes);
});
