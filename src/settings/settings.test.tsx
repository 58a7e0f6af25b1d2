/*
 * Checks how a stored settings text is read, how changes are merged into it, and how the provider
 * shows them. The store and provider are the real ones; just the secure storage beneath them is
 * replaced, by one text in memory whose reads can be made to fail a set number of times. A change
 * thus runs the whole way from hook to stored JSON and back.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { SettingsProvider, useSettings } from './SettingsProvider';
import { DEFAULT_SETTINGS, parseSettings } from './settingsRecord';
import { loadSettings, patchSettings } from './settingsStore';

/**
 * Jest lifts jest.mock above the other statements, and its factory may use an outer variable like
 * this one because the name begins with "mock".
 */
const mockStore = { text: null as string | null, failingReads: 0, failingWrites: 0 };
jest.mock('#/platform/storage/secureStorage', () => ({
  readSecure: async () => {
    if (mockStore.failingReads-- > 0) throw new Error('unreadable');
    return mockStore.text;
  },
  writeSecure: async (_key: string, text: string) => {
    if (mockStore.failingWrites-- > 0) throw new Error('unwritable');
    mockStore.text = text;
  },
}));

const stored = () => JSON.parse(mockStore.text ?? 'null');

beforeEach(() => {
  mockStore.text = null;
  mockStore.failingReads = 0;
  mockStore.failingWrites = 0;
});

// Each expected object lists just what differs from the defaults. A stored audioEnabled of false
// counts only beside audioDefaultMigrated; without that flag it is read as true.
test.each([
  ['nothing stored', null, {}],
  ['no record', '[1]', {}],
  ['broken text', '{"theme":', {}],
  ['sound from before it was on by default', '{"audioEnabled":false}', { audioEnabled: true }],
  [
    'sound switched off since',
    '{"audioEnabled":false,"audioDefaultMigrated":true}',
    { audioEnabled: false },
  ],
  ['an unknown keyboard mode', '{"keyboardInputMode":"magic"}', { keyboardInputMode: 'direct' }],
  ['values of another type', '{"cursorSensitivity":"fast","language":5}', { cursorSensitivity: 1 }],
  ['a field of a later version', '{"later":1}', { later: 1 }],
])('reads %s', (_name, text, expected) => {
  expect(parseSettings(text).settings).toEqual({ ...DEFAULT_SETTINGS, ...expected });
});

// loadSettings starts the cleaning save without waiting for it, hence the waitFor.
test('forgets the servers that older records name, at once', async () => {
  mockStore.text = '{"customApiUrl":"https://old.example","theme":"system"}';
  expect(await loadSettings()).not.toHaveProperty('customApiUrl');
  await waitFor(() => expect(stored()).toEqual({ ...DEFAULT_SETTINGS, theme: 'system' }));
});

test('a record that cannot be read is never replaced; its changes wait for one that can', async () => {
  mockStore.text = '{"theme":"system","audioDefaultMigrated":true}';
  // One read tries the storage twice, so two failures make the whole patch fail before it writes.
  // The immersive change stays in memory and goes along with the videoFit patch.
  mockStore.failingReads = 2;
  await expect(patchSettings({ immersive: false })).rejects.toThrow('unreadable');
  expect(stored()).toEqual({ theme: 'system', audioDefaultMigrated: true });
  await patchSettings({ videoFit: 'cover' });
  expect(stored()).toMatchObject({ theme: 'system', immersive: false, videoFit: 'cover' });
});

test('the provider shows changes at once, keeps two in a row, and takes up those made outside it', async () => {
  mockStore.text = '{"theme":"system","audioDefaultMigrated":true}';
  // A single failure is made good by the second try.
  mockStore.failingReads = 1;
  const { result } = await renderHook(useSettings, { wrapper: SettingsProvider });
  expect(result.current).toMatchObject({ isLoaded: true, settings: { theme: 'system' } });
  await act(async () => {
    result.current.updateSettings({ immersive: false });
    result.current.updateSettings({ videoFit: 'cover' });
  });
  // This change bypasses the hook and reaches it through onSettingsSaved.
  await act(() => patchSettings({ captureHintDismissed: true }));
  const expected = {
    theme: 'system',
    immersive: false,
    videoFit: 'cover',
    captureHintDismissed: true,
  };
  expect(result.current.settings).toMatchObject(expected);
  expect(stored()).toMatchObject(expected);
});
