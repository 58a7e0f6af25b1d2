/*
 * Follows a sign-in link from its text to the token in it, then to the choice whether it may sign
 * in, and last to the record that it was used. The last test joins the hook to that record, and
 * its steps must keep their order, because the spent token stays in module state and in secure
 * storage between them.
 */
import { act, renderHook } from '@testing-library/react-native';
import { extractAppMagicLinkToken, magicLinkDecision } from './signInLink';
import { spendLink } from './spentLink';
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

// The port and anything before an "@" count as part of the host. The first "token" parameter
// decides, even when it is empty: "?token&token=abc" gives null. In the second row "a+b%2Fc"
// becomes "a b/c", since a plus is read as a space before the percent codes are decoded.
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

test('a link that any page can send holds the app up for no time', () => {
  // The "x" keeps the slashes from reaching the end of the path. A pattern that tried again from
  // every slash would take about 50,000 × 50,000 / 2, or 1.25 billion, steps.
  const link = `https://app.example/magic-link/app${'/'.repeat(50_000)}x?token=abc`;
  const since = performance.now();
  expect(extractAppMagicLinkToken(link, hosts)).toBeNull();
  expect(performance.now() - since).toBeLessThan(500);
});

test('a link signs in only where an account can and none is', () => {
  const decide = (authenticated: boolean, accountMode: boolean) =>
    magicLinkDecision({ authenticated, accountMode });
  expect(decide(false, true)).toBe('login');
  expect([decide(true, true), decide(false, false)]).toEqual(['ignore', 'ignore']);
});

test('the link that opened the app is handed over until the service has judged it', async () => {
  // Each call mounts the hook anew, as a new window would, and the empty act lets the launch link
  // and the spent check settle before the token is read.
  const openWindow = async () => {
    const { result, unmount } = await renderHook(useIncomingMagicLink);
    await act(async () => undefined);
    const [token] = result.current;
    await unmount();
    return token;
  };
  // This is no ApiError, so it is no verdict on the link, and the token stays unspent.
  const lost = async () => {
    throw new TypeError('Network request failed');
  };
  expect(await openWindow()).toBe('first');
  await expect(spendLink('first', lost)).rejects.toThrow('Network');
  expect(await openWindow()).toBe('first');
  await spendLink('first', async () => ({ accessToken: 'a', refreshToken: 'r' }));

  expect(await openWindow()).toBeNull();
  // Only the hash of the last spent token is kept, and that of "second" differs from it.
  mockLinks.launch = mockLinks.launch.replace('first', 'second');
  expect(await openWindow()).toBe('second');

  // Android has ended the app, and starts it with the old link.
  await jest.isolateModulesAsync(async () => {
    // The fresh copy of the module has nothing in memory, so the answer has to come from storage.
    const { isSpentLink } = await import('./spentLink');
    expect(await isSpentLink('first')).toBe(true);
  });
});
