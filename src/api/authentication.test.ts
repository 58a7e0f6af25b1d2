/*
 * Covers signing in, registering and changing credentials against a fake service, with the phone's
 * facts, client id and language mocked. Each table pairs a reply or device state with the request,
 * result or error text that must come of it. The token and refresh handler live in the API
 * client's module state, so tests set them before their calls.
 */
import { FakeService } from '../../tests/unit/FakeService';
import { apiChangePassword, apiRequestEmailChange, apiRevokeSession } from './account';
import { setApiToken, setRefreshHandler } from './apiClient';
import { apiLogin, apiLogout, apiRegister, apiVerify2fa } from './authentication';
import { currentUiLocale } from './uiLocale';

const mockPhone = { deviceName: '' as string | null, modelName: 'Model' as string | null };
// Getters read `mockPhone` at each access, so a test can change the names after the modules have
// loaded.
jest.mock('#/platform/device/deviceFacts', () => ({
  get deviceName() {
    return mockPhone.deviceName;
  },
  get modelName() {
    return mockPhone.modelName;
  },
}));
jest.mock('./clientId', () => ({ getStableClientId: async () => '123456789' }));
const mockLanguage = { now: 'fr' };
jest.mock('#/i18n/i18n', () => ({ currentLanguage: () => mockLanguage.now }));

const pair = { accessToken: 'a', refreshToken: 'r' };
let service: FakeService;

beforeEach(() => {
  service = new FakeService();
  // Clearing comes first because a token set over another counts as a renewal. Only this way does
  // each test begin a new session.
  setApiToken(null);
  setApiToken('held');
});

// The model stands in only for a device name that is null; a blank name sends none at all. Names
// are trimmed, and 200 characters are cut to 128.
test.each([
  ["Ada's phone", 'Model', "Ada's phone"],
  [null, ' Model ', 'Model'],
  ['  ', 'Model', undefined],
  ['x'.repeat(200), null, 'x'.repeat(128)],
])('a sign-in names the device: %p, %p', async (deviceName, modelName, expected) => {
  Object.assign(mockPhone, { deviceName, modelName });
  service.on('POST /auth/login', { status: 200, body: { ...pair, user: {} } });
  expect(await apiLogin('a@example.org', 'secret')).toEqual(pair);
  expect(service.requests[0]?.body).toEqual({
    email: 'a@example.org',
    password: 'secret',
    machineId: '123456789',
    ...(expected && { deviceName: expected }),
  });
});

// Methods the app doesn't know are dropped, and if none remain, or none were sent, `totp` is
// assumed. With `requires2fa` false the token pair is returned directly.
test.each([
  [
    { requires2fa: true, challengeToken: 'c' },
    { challengeToken: 'c', methods: ['totp'] },
  ],
  [
    { requires2fa: true, challengeToken: 'c', methods: ['sms', 'webauthn', 'recovery'] },
    { methods: ['webauthn', 'recovery'] },
  ],
  [{ requires2fa: true, challengeToken: 'c', methods: ['sms'] }, { methods: ['totp'] }],
  [{ requires2fa: false, ...pair }, pair],
])('the sign-in reply %j', async (body, expected) => {
  service.on('POST /auth/login', { status: 200, body });
  expect(await apiLogin('a@example.org', 'secret')).toMatchObject(expected);
});

// A 200 whose body can't be used still fails, as an `ApiError` with status 500. An empty refresh
// token counts as missing.
test.each([
  [() => apiLogin('a', 'b'), { requires2fa: true }, 'Réponse de connexion invalide'],
  [() => apiVerify2fa('c', '1'), { accessToken: 'a' }, 'Réponse de vérification invalide'],
  [() => apiRegister('a', 'b'), { ...pair, refreshToken: '' }, "Réponse d'inscription invalide"],
])('%s with the unusable reply %j', async (call, body, message) => {
  // Every path gets the same reply, so one body serves whichever call the row makes.
  for (const path of ['login', '2fa/verify', 'register']) {
    service.on(`POST /auth/${path}`, { status: 200, body });
  }
  await expect(call()).rejects.toMatchObject({ name: 'ApiError', status: 500, message });
});

// A code with a script part, such as `zh-Hant-TW`, gives null, just as a word or an empty string
// does.
test.each([
  ['fr', 'fr'],
  ['zh-TW', 'zh-TW'],
  ['fil', 'fil'],
  ['', null],
  ['german', null],
  ['zh-Hant-TW', null],
])('the language "%s" is sent as %p', (language, expected) => {
  mockLanguage.now = language;
  expect(currentUiLocale()).toBe(expected);
});

// The same answer can mean different things to the two calls: a 401 is `WRONG_CURRENT` for one and
// `WRONG_PASSWORD` for the other. A reason counts only as the body's `code` member, so the bare
// text `WEAK_PASSWORD` stays `UNKNOWN`.
test.each([
  [{ status: 401 }, 'WRONG_CURRENT', 'WRONG_PASSWORD'],
  [{ status: 409 }, 'UNKNOWN', 'EMAIL_TAKEN'],
  [{ status: 429 }, 'RATE_LIMITED', 'RATE_LIMITED'],
  [{ status: 400, body: { code: 'NO_PASSWORD_SET' } }, 'NO_PASSWORD_SET', 'NO_PASSWORD_SET'],
  [{ status: 400, body: { code: 'SAME_PASSWORD' } }, 'SAME_PASSWORD', 'UNKNOWN'],
  [{ status: 500, body: 'WEAK_PASSWORD' }, 'UNKNOWN', 'UNKNOWN'],
  ['unreachable', 'UNKNOWN', 'UNKNOWN'],
] as const)('a change refused with %j', async (answer, passwordCode, emailCode) => {
  // Renewal succeeds here, so a 401 that persists is about the password and not the token.
  setRefreshHandler(async () => 'renewed');
  service.on('POST /auth/password', answer);
  service.on('POST /auth/email-change', answer);
  await expect(apiChangePassword('old', 'new')).rejects.toThrow(passwordCode);
  await expect(apiRequestEmailChange('b@example.org', 'old', 'fr')).rejects.toThrow(emailCode);
});

test('an expired token that could not be renewed does not make the password wrong', async () => {
  // No new token comes while the old one is still held, which the client treats as a passing
  // failure. The 401 then says nothing about the password.
  setRefreshHandler(async () => null);
  service.on('POST /auth/password', { status: 401 });
  await expect(apiChangePassword('old', 'new')).rejects.toThrow('UNKNOWN');
});

// There is no `expect`: the test passes when neither promise rejects, and the second call finds
// its reply only if the slash was encoded.
test('signing out never fails, and an ID stays one part of its path', async () => {
  service.on('POST /auth/logout', 'unreachable');
  await apiLogout();
  service.on('DELETE /auth/sessions/a%2Fb', { status: 204 });
  await apiRevokeSession('a/b');
});
