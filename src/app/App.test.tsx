// The whole app, loaded as Android would load it.
import { render, screen } from '@testing-library/react-native';
import { App } from './App';

jest.mock('expo-notifications', () => ({
  setNotificationHandler: () => undefined,
  addNotificationReceivedListener: () => ({ remove: () => undefined }),
  addNotificationResponseReceivedListener: () => ({ remove: () => undefined }),
}));

test('starts signed out, with the sign-in screen', async () => {
  await render(<App />);
  expect(await screen.findByText('Sign in')).toBeOnTheScreen();
});
