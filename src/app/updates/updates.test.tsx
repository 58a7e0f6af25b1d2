import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { SettingsProvider } from '#/settings/SettingsProvider';
import { setAppActive } from '../../../tests/unit/appState';
import { FakeService } from '../../../tests/unit/FakeService';
import { stored } from '../../../tests/unit/secureStorage';
import { UpdateBanner } from './UpdateBanner';
import { shouldCheck, updateUrlFor, updateVerdict } from './updateRules';
import { useUpdateCheck } from './useUpdateCheck';

jest.mock('#/platform/storage/secureStorage', () =>
  jest.requireActual('../../../tests/unit/secureStorage'),
);
jest.mock('#/build/edition', () => ({ APP_VERSION: '1.4.2', APPLICATION_ID: 'org.example.app' }));
jest.mock('#/platform/device/appState', () => jest.requireActual('../../../tests/unit/appState'));
const mockOpened = jest.fn();
jest.mock('#/platform/device/links', () => ({
  openLink: async (link: string) => mockOpened(link),
}));

const HOUR = 3_600_000;

test.each([
  ['1.4.2', '1.5.0', '1.4.0', 'update-available'],
  ['1.3.9', '1.5.0', '1.4.0', 'update-required'],
  ['1.5.0', '1.5.0', '1.4.0', 'up-to-date'],
  ['1.10.0', '1.9.9', '1.4.0', 'up-to-date'],
  ['1.04.0', '1.5.0', '1.4.0', 'unknown'],
  ['1.4.0', 'v1.5.0', '1.4.0', 'unknown'],
  ['1.4.0', '1.5.0-beta', '1.4.0', 'unknown'],
  ['1.4.0', '1.5.0', '1.4', 'unknown'],
])('version %s, with %s out and %s the oldest taken: %s', (own, latest, minimum, verdict) => {
  expect(updateVerdict(own, { latest, minimum, url: '' })).toBe(verdict);
});

test.each([
  [undefined, false, true],
  [undefined, true, false],
  [10 * HOUR - 6 * HOUR, false, true],
  [10 * HOUR - 6 * HOUR + 1, false, false],
  [11 * HOUR, false, true],
])('last looked at %p, in a session: %p', (lastCheckedAt, inSession, expected) => {
  expect(shouldCheck({ lastCheckedAt, now: 10 * HOUR, inSession })).toBe(expected);
});

test('the store has its own page', () => {
  expect(updateUrlFor('https://x.example', true)).toBe('market://details?id=org.example.app');
  expect(updateUrlFor('https://x.example', false)).toBe('https://x.example');
});

describe('the app', () => {
  const CHECK = 'GET /releases/latest?platform=mobile&variant=main';
  let service: FakeService;

  function App({ inSession = false }: { inSession?: boolean }) {
    const { banner, url, dismiss } = useUpdateCheck(inSession);
    return banner && <UpdateBanner banner={banner} url={url} onDismiss={dismiss} />;
  }
  const settle = (ms = 100) => act(() => jest.advanceTimersByTimeAsync(ms));
  const comeBack = async () => {
    setAppActive(true);
    await settle();
  };
  const release = (latest: string, minimum = '1.0.0') => ({
    status: 200,
    body: { platform: 'mobile', variant: 'main', latest, minimum, url: 'https://x.example/app' },
  });

  beforeEach(() => {
    jest.useFakeTimers();
    stored.clear();
    service = new FakeService();
  });

  test('offers a new release until it is put off, and asks again after six hours', async () => {
    service.on(CHECK, release('1.5.0'));
    await render(<App />, { wrapper: SettingsProvider });
    await settle();
    await fireEvent.press(screen.getByRole('button', { name: 'Update' }));
    expect(mockOpened).toHaveBeenCalledWith('https://x.example/app');
    await fireEvent.press(screen.getByRole('button', { name: 'Later' }));
    await settle();
    expect(screen.queryByRole('button')).toBeNull();
    await comeBack();
    expect(service.calls).toHaveLength(1);

    service.on(CHECK, release('1.6.0'));
    await settle(6 * HOUR);
    await comeBack();
    expect(screen.getByText(/1\.6\.0/)).toBeTruthy();
    service.on(CHECK, release('1.6.0', '1.5.0'));
    await fireEvent.press(screen.getByRole('button', { name: 'Later' }));
    await settle(6 * HOUR);
    await comeBack();
    expect(screen.getByText('Update required')).toBeTruthy();
    expect(screen.queryByRole('button', { name: 'Later' })).toBeNull();
  });

  test('looks again on the next return after a failure, once at a time, never in a session', async () => {
    const { rerender } = await render(<App />, { wrapper: SettingsProvider });
    await settle();
    await comeBack();
    expect(service.calls).toHaveLength(1);
    service.last(CHECK).answer('unreachable');
    await rerender(<App inSession />);
    await comeBack();
    expect(service.calls).toHaveLength(1);
    await rerender(<App />);
    await comeBack();
    expect(service.calls).toHaveLength(2);
  });
});
