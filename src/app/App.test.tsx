// The whole app, loaded as Android would load it.
import { render, screen } from '@testing-library/react-native';
import * as edition from '#/build/edition';
import { App } from './App';

// Spread into an object whose values a test may replace.
jest.mock('#/build/edition', () => ({
  __esModule: true,
  ...jest.requireActual('#/build/edition'),
}));

jest.mock('expo-notifications', () => ({
  setNotificationHandler: () => undefined,
  addNotificationReceivedListener: () => ({ remove: () => undefined }),
  addNotificationResponseReceivedListener: () => ({ remove: () => undefined }),
}));

test('starts signed out, with the sign-in screen', async () => {
  await render(<App />);
  expect(await screen.findByText('Sign in')).toBeOnTheScreen();
});

test('the quick-support edition asks nobody to sign in', async () => {
  jest.replaceProperty(edition, 'IS_QUICKSUPPORT', true);
  await render(<App />);
  expect(await screen.findByText('Tresolva Brisk')).toBeOnTheScreen();
  expect(screen.queryByText('Sign in')).toBeNull();
  jest.restoreAllMocks();
});
