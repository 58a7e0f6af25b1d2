// The whole app, loaded as Android would load it.
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { AppRegistry, DeviceEventEmitter } from 'react-native';
import * as edition from '#/build/edition';
import { saveStation, setStationServerState } from '#/station/stationStore';
import { getLastTechnicianEndReason, startTechnicianSession } from '#/station/technicianSession';
import { FakeService } from '../../tests/unit/FakeService';
import { App } from './App';

jest.mock('#/platform/storage/secureStorage', () =>
  jest.requireActual('../../tests/unit/secureStorage'),
);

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

test('offers Android the task that keeps a host awake', () => {
  const register = jest.spyOn(AppRegistry, 'registerHeadlessTask');
  require('../../index');
  expect(register.mock.calls).toEqual([['ZqrHostKeepAlive', expect.any(Function)]]);
  expect(AppRegistry.getAppKeys()).toContain('main');
  register.mockRestore();
});

test('starts signed out, with the sign-in screen', async () => {
  await render(<App />);
  expect(await screen.findByText('Sign in')).toBeOnTheScreen();
});

test("the device's back button leads back to the screen before", async () => {
  await render(<App />);
  await fireEvent.press(await screen.findByText('Set up as a client station'));
  expect(screen.getByText('Client station setup')).toBeOnTheScreen();
  await act(async () => DeviceEventEmitter.emit('hardwareBackPress'));
  expect(screen.getByText('Sign in')).toBeOnTheScreen();
});

test('the quick-support edition asks nobody to sign in', async () => {
  jest.replaceProperty(edition, 'IS_QUICKSUPPORT', true);
  await render(<App />);
  expect(await screen.findByText('Tresolva Brisk')).toBeOnTheScreen();
  expect(screen.queryByText('Sign in')).toBeNull();
  jest.restoreAllMocks();
});

test('a client station says for how long a technician is signed in, and signs them out', async () => {
  await act(async () => {
    await saveStation({ machineId: 'm', clientId: '123456789' }, 'token', 'secret');
  });
  jest.useFakeTimers();
  await render(<App />);
  await act(() => jest.advanceTimersByTimeAsync(100));
  await act(async () => startTechnicianSession('technician', 900, 't@example.org'));
  expect(screen.getByText(/time left: 15:00/)).toBeOnTheScreen();
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(screen.getByText(/time left: 14:59/)).toBeOnTheScreen();
  await fireEvent.press(screen.getByText('End session'));
  expect(screen.queryByText(/time left/)).toBeNull();
  expect(getLastTechnicianEndReason()).toBe('ended');
  await screen.unmount();
  await jest.advanceTimersByTimeAsync(1000);
  jest.useRealTimers();
});

test('a client station that the service no longer knows leads back to the sign-in', async () => {
  await act(async () => {
    await saveStation({ machineId: 'm', clientId: '123456789' }, 'token', 'secret');
  });
  const service = new FakeService();
  service.on('GET /releases/latest?platform=mobile&variant=main', 'unreachable');
  const renewal = 'POST /machines/prelogin/token';
  await render(<App />);
  await act(async () => setStationServerState('denied'));
  const leave = async () => {
    await fireEvent.press(screen.getByRole('button', { name: 'Back to sign-in' }));
  };

  service.on(renewal, { status: 200, body: { machineToken: 'new' } });
  await leave();
  expect(await screen.findByText(/still managed by your technician/)).toBeOnTheScreen();
  service.on(renewal, { status: 401 });
  await act(async () => setStationServerState('denied'));
  await leave();
  expect(await screen.findByText('Sign in')).toBeOnTheScreen();
});
