import { act, renderHook } from '@testing-library/react-native';
import { extractAppMagicLinkToken, magicLinkDecision } from './signInLink';
import { useIncomingMagicLink } from './useSignInLink';

const mockLinks = {
  launch: 'https://api.tresolva.example/magic-link/app?token=first',
  open: (_link: string) => {},
};
jest.mock('#/platform/device/links', () => ({
  launchLink: async () => mockLinks.launch,
  onLink: (listener: (link: string) => void) => {
    mockLinks.open = listener;
    return () => undefined;
  },
}));

const hosts = ['app.example', 'site.example:8080'];

test.each([
  ['https://app.example/magic-link/app?token=abc', 'abc'],
  [' HTTPS://App.Example/magic-link/app//?x=1&token=a+b%2Fc&token=z#end ', 'a b/c'],
  ['https://site.example:8080/magic-link/app?token=abc', 'abc'],
  ['https://site.example/magic-link/app?token=abc', null],
  ['https://app.example:1/magic-link/app?token=abc', null],
  ['https://evil.example/?https://app.example/magic-link/app?token=abc', null],
  ['https://app.example@evil.example/magic-link/app?token=abc', null],
  ['http://app.example/magic-link/app?token=abc', null],
  ['https://app.example/magic-link/app/x?token=abc', null],
  ['https://app.example/magic-link/app', null],
  ['https://app.example/magic-link/app?token&token=abc', null],
  ['https://app.example/magic-link/app?token=+&token=abc', null],
  ['https://app.example/magic-link/app?token=%E0%A4%A', null],
  ['https://app.example/magic-link/app?tokens=abc', null],
  ['', null],
])('the link "%s" carries %p', (link, token) => {
  expect(extractAppMagicLinkToken(link, hosts)).toBe(token);
});

test('the hosts are those of the service and its site', () => {
  expect(extractAppMagicLinkToken('https://tresolva.example/magic-link/app?token=a')).toBe('a');
  expect(extractAppMagicLinkToken('https://app.example/magic-link/app?token=a')).toBeNull();
});

test('a link signs in only where an account can and none is', () => {
  const decide = (authenticated: boolean, accountMode: boolean) =>
    magicLinkDecision({ authenticated, accountMode });
  expect(decide(false, true)).toBe('login');
  expect([decide(true, true), decide(false, false)]).toEqual(['ignore', 'ignore']);
});

test('each link is handed over once, however it arrives', async () => {
  const { result, unmount } = await renderHook(useIncomingMagicLink);
  await act(async () => undefined);
  const [token, clear] = result.current;
  expect(token).toBe('first');
  await act(async () => clear());
  await act(async () => mockLinks.open(mockLinks.launch));
  expect(result.current[0]).toBeNull();
  await act(async () => mockLinks.open(mockLinks.launch.replace('first', 'second')));
  expect(result.current[0]).toBe('second');
  await unmount();
  const again = await renderHook(useIncomingMagicLink);
  expect(again.result.current[0]).toBeNull();
  await again.unmount();

  // Android has ended the app's window but not the app, and a link opens a new one.
  mockLinks.launch = mockLinks.launch.replace('first', 'third');
  const reopened = await renderHook(useIncomingMagicLink);
  expect(reopened.result.current[0]).toBe('third');
});
