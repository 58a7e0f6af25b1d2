import '../../../tests/unit/pushablePhone';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { AuthProvider } from '#/auth/AuthProvider';
import { InApp } from '#/ui/InApp';
import { FakeService } from '../../../tests/unit/FakeService';
import { stored } from '../../../tests/unit/secureStorage';
import { LoginScreen } from './LoginScreen';

jest.mock('#/platform/storage/secureStorage', () =>
  jest.requireActual('../../../tests/unit/secureStorage'),
);

const mockBack = { press: () => false };
jest.mock('#/platform/window/backButton', () => ({
  onBackButton: (listener: () => boolean) => {
    mockBack.press = listener;
    return () => undefined;
  },
}));

const LOGIN = 'POST /auth/login';
const VERIFY = 'POST /auth/2fa/verify';
const LINK = 'POST /auth/magic-link/verify';
const TOKENS = { status: 200, body: { accessToken: 'a', refreshToken: 'r' } };
const INVALID = 'Incorrect email or password.';
const MINUTE = 60_000;

const challenge = (challengeToken: string) => ({
  status: 200,
  body: { requires2fa: true, challengeToken, methods: ['totp'] },
});
const locked = (retryAfterMinutes: number) => ({ status: 403, body: { retryAfterMinutes } });

let service: FakeService;
const onAuthenticated = jest.fn();
const onMagicLinkTaken = jest.fn();

const app = (magicLinkToken: string | null = null) => (
  <InApp>
    <AuthProvider>
      <LoginScreen {...{ onAuthenticated, onMagicLinkTaken, magicLinkToken }} />
    </AuthProvider>
  </InApp>
);
const settle = (ms = 50) => act(() => jest.advanceTimersByTimeAsync(ms));

beforeAll(() => jest.useFakeTimers());
beforeEach(async () => {
  jest.clearAllMocks();
  stored.clear();
  service = new FakeService();
  await render(app());
  await settle();
});

async function press(name: string) {
  await fireEvent.press(screen.getByRole('button', { name }));
  await settle();
}
async function type(field: string, text: string) {
  await fireEvent.changeText(screen.getByLabelText(field), text);
}
async function enter(field: string) {
  await fireEvent(screen.getByLabelText(field), 'submitEditing');
  await settle();
}
async function answer(call: string, reply: Parameters<FakeService['on']>[1]) {
  service.last(call).answer(reply);
  await settle();
}
async function signIn(reply?: Parameters<FakeService['on']>[1]) {
  await type('Email address', ' Robin@Example.ORG ');
  await type('Password', ' secret ');
  await press('Sign in');
  if (reply) await answer(LOGIN, reply);
}
const sees = (text: string | RegExp) => screen.queryByText(text) !== null;

test('a password signs in once, however often it is sent', async () => {
  await type('Password', ' ');
  await press('Sign in');
  expect(sees('Email and password are required.')).toBe(true);
  expect(service.calls).toEqual([]);

  await signIn();
  await enter('Password');
  expect(service.calls).toEqual([LOGIN]);
  expect(service.last(LOGIN).body).toMatchObject({
    email: 'robin@example.org',
    password: ' secret ',
  });
  expect(screen.getByLabelText('Email address').props.editable).toBe(false);
  await answer(LOGIN, { status: 401, body: { attemptsRemaining: 0 } });
  expect(sees(`${INVALID} Attempts remaining before lockout: 0`)).toBe(true);

  await enter('Password');
  expect(sees(/Incorrect/)).toBe(false);
  await answer(LOGIN, TOKENS);
  expect(onAuthenticated).toHaveBeenCalledTimes(1);
});

test('a lock counts down over whatever else goes wrong, until another account is tried', async () => {
  await signIn(locked(3));
  expect(sees(/Try again in 3 min/)).toBe(true);
  await settle(MINUTE);
  expect(sees(/Try again in 2 min/)).toBe(true);
  await press('Sign in');
  await answer(LOGIN, { status: 401 });
  expect(sees(INVALID)).toBe(false);
  await settle(2 * MINUTE);
  expect(sees(INVALID)).toBe(true);

  await signIn(locked(3));
  await type('Email address', 'sam@example.org');
  expect(sees(/Account locked/)).toBe(false);
});

test('a countdown that runs longer than its lock does not end the step after it', async () => {
  await signIn(locked(1));
  await press('Sign in');
  await answer(LOGIN, challenge('c'));
  await settle(MINUTE);
  expect(sees('Two-step verification')).toBe(true);
});

test.each([2, 0])('a lock of %d minutes ends the second-factor step with it', async (minutes) => {
  await signIn(challenge('c'));
  await type('Verification code', ' 123 456 ');
  await press('Verify');
  expect(service.last(VERIFY).body).toMatchObject({ challengeToken: 'c', code: '123456' });
  await answer(VERIFY, locked(minutes));
  expect(sees('Two-step verification')).toBe(minutes > 0);
  await settle(minutes * MINUTE);
  expect(sees('Two-step verification')).toBe(false);
  expect(sees(/locked/)).toBe(false);
  expect(screen.getByLabelText('Password').props.value).toBe(' secret ');
});

test('a challenge expires after five minutes of its own, and takes its late answer along', async () => {
  await signIn(challenge('first'));
  await settle(4 * MINUTE);
  await screen.rerender(app('link'));
  await settle();
  await answer(LINK, challenge('second'));
  await settle(4 * MINUTE);
  expect(sees('Two-step verification')).toBe(true);

  await settle(MINUTE - 200);
  await type('Verification code', '123456');
  await enter('Verification code');
  await settle(200);
  expect(sees('Two-step verification')).toBe(false);
  await answer(VERIFY, { status: 401 });
  expect(sees(/Invalid code/)).toBe(false);
  await press('Sign in');
  expect(service.calls.filter((call) => call === LOGIN)).toHaveLength(2);
});

test('an e-mailed link signs in over a request that is under way', async () => {
  await signIn();
  onMagicLinkTaken.mockImplementation(() => expect(service.calls).toEqual([LOGIN]));
  await screen.rerender(app('from-mail'));
  await settle();
  expect(onMagicLinkTaken).toHaveBeenCalledTimes(1);
  expect(service.last(LINK).body).toMatchObject({ token: 'from-mail' });
  await screen.rerender(app());
  await answer(LOGIN, { status: 401 });
  expect(sees(INVALID)).toBe(false);
  await press('Sign in');
  expect(service.calls).toEqual([LOGIN, LINK]);
  await answer(LINK, TOKENS);
  expect(onAuthenticated).toHaveBeenCalledTimes(1);
});

describe.each([
  ['Get a magic link by email', 'POST /auth/magic-link', 'Link sent', 'secret'],
  ['Forgot password?', 'POST /auth/password-reset', 'Email sent', ''],
])('"%s"', (button, call, sent, password) => {
  test.each([{ status: 204 }, { status: 404 }, { status: 200, body: '<html>' }])(
    'tells nothing of the answer %j',
    async (reply) => {
      await press(button);
      expect(service.calls).toEqual([]);
      await type('Email address', 'Robin@example.org');
      await type('Password', 'secret');
      await press(button);
      expect(service.last(call).body).toMatchObject({ email: 'robin@example.org', locale: 'en' });
      await answer(call, reply);
      expect(sees(sent)).toBe(true);
      await press('Back to sign-in');
      expect(screen.getByLabelText('Email address').props.value).toBe('Robin@example.org');
      expect(screen.getByLabelText('Password').props.value).toBe(password);
    },
  );

  test.each(['unreachable', 'silent'] as const)(
    'admits that the network is %s',
    async (network) => {
      await type('Email address', 'robin@example.org');
      await press(button);
      if (network === 'unreachable') await answer(call, network);
      else await settle(30_000);
      expect(sees(sent)).toBe(false);
      expect(sees('Connection error. Check your network.')).toBe(true);
    },
  );
});

test('an account is created once its terms are accepted', async () => {
  await type('Email address', 'robin@example.org');
  await press('Create an account');
  await type('First name (optional)', ' Robin ');
  await type('Password (at least 10 characters)', 'Lighthouse-42');
  await enter('Confirm password');
  expect(sees("The passwords don't match.")).toBe(true);
  await type('Confirm password', 'Lighthouse-42');
  await enter('Confirm password');
  expect(service.calls).toEqual([]);

  await fireEvent.press(screen.getByRole('checkbox'));
  await press('Create my account');
  expect(service.last('POST /auth/register').body).toMatchObject({
    email: 'robin@example.org',
    password: 'Lighthouse-42',
    firstName: 'Robin',
  });
  await answer('POST /auth/register', { status: 409 });
  expect(sees('An account already uses this email address.')).toBe(true);

  await act(async () => expect(mockBack.press()).toBe(true));
  expect(mockBack.press()).toBe(false);
  expect(sees(/already uses/)).toBe(false);
  expect(screen.getByLabelText('Password').props.value).toBe('Lighthouse-42');
  await press('Create an account');
  expect(screen.getByLabelText('Confirm password').props.value).toBe('');
  expect(screen.getByRole('checkbox')).not.toBeChecked();
});

test('whose session could not be restored for want of a line is told so, until something newer is', async () => {
  stored.set('zqr_refresh_token', 'kept');
  service.on('POST /auth/refresh', 'unreachable');
  await screen.unmount();
  await render(app());
  await settle();
  expect(sees(/^No connection\. You'll be signed in again/)).toBe(true);
  await type('Email address', 'robin@example.org');
  await type('Password', 'secret');
  await press('Sign in');
  await answer(LOGIN, { status: 401 });
  expect([sees(/^No connection/), sees(INVALID)]).toEqual([false, true]);
});
