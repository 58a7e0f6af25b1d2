// What the app does as Android starts it, and what it leaves for later.
import { render, screen } from '@testing-library/react-native';
import { patchSettings } from '#/settings/settingsStore';
import { asked } from '../../tests/unit/ownModules';
import { App } from './App';

/**
 * Jest lifts `jest.mock` above the imports and lets its factory use outer variables only if their
 * names begin with `mock`.
 */
const mockRead = jest.fn();
// The factory runs when the catalog is first required, so a call of `mockRead` means that the
// English texts were loaded.
jest.mock('#/i18n/locales/en.json', () => {
  mockRead();
  return jest.requireActual('#/i18n/locales/en.json');
});

test("with another language stored, the device's own catalog is never read", async () => {
  await patchSettings({ language: 'de' });
  await render(<App />);
  expect(await screen.findByRole('button', { name: 'Anmelden' })).toBeOnTheScreen();
  expect(mockRead).not.toHaveBeenCalled();
});

test('keyboard and screen are given back before any host screen has shown', () => {
  // Requiring the entry file runs its start-up code without drawing the app.
  require('../../index');
  const undoing = ['restorePreviousIme', 'restoreIfNeeded'];
  expect(asked(...undoing)).toEqual(undoing);
});
