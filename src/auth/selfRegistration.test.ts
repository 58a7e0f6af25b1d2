/*
 * Runs the registration hook against a fake service and a fake clock, and checks which requests
 * reach that service. The mocked identity decides whether the phone can name itself, and the
 * mocked app state lets a test send the app away and bring it back. Each test begins with a new
 * service and a certain identity.
 */
import { renderHook } from '@testing-library/react-native';
import { setApiToken } from '#/api/apiClient';
import { setAppActive } from '../../tests/unit/appState';
import { FakeService } from '../../tests/unit/FakeService';
import { unlistThisDevice } from './selfRegistration';
import { useSelfDeviceRegistration } from './useSelfDeviceRegistration';

/**
 * Jest lifts the mock calls above the imports, and their factories may use outer variables whose
 * names start with "mock". The flag is read at each call, so a test can change it.
 */
const mockIdentity = { provisional: false };
jest.mock('#/api/clientId', () => ({
  getStableClientId: async () => '123456789',
  isClientIdProvisional: () => mockIdentity.provisional,
}));
jest.mock('#/platform/device/appState', () => jest.requireActual('../../tests/unit/appState'));

const MINUTE = 60_000;
const REGISTER = 'POST /machines/register';
let service: FakeService;

beforeEach(() => {
  // The hook measures time with performance.now, which the fake timers replace too.
  jest.useFakeTimers({ now: 1_000_000_000 });
  service = new FakeService();
  setApiToken('account');
  mockIdentity.provisional = false;
});

/**
 * The last advance, of zero, lets the promises of the attempt settle before a test counts the
 * calls.
 */
async function comeBackAfter(ms: number) {
  await jest.advanceTimersByTimeAsync(ms);
  setAppActive(false);
  setAppActive(true);
  await jest.advanceTimersByTimeAsync(0);
}

test('registers at each sign-in, then at most every 15 minutes, also after a failure', async () => {
  service.on(REGISTER, 'unreachable');
  const warn = jest.spyOn(console, 'warn').mockReturnValue();
  const { rerender } = await renderHook(
    ({ signedIn }: { signedIn: boolean }) => useSelfDeviceRegistration(signedIn),
    { initialProps: { signedIn: true } },
  );
  await jest.advanceTimersByTimeAsync(0);
  expect(service.last(REGISTER).body).toEqual({
    clientId: '123456789',
    platform: 'android',
    deviceType: 'phone',
  });
  expect(warn).toHaveBeenCalledTimes(1);
  service.on(REGISTER, { status: 204 });
  // The failed attempt counts as well: after 14 minutes 840,000 ms is below the limit of 900,000,
  // and one minute later the two are equal, which is enough.
  await comeBackAfter(14 * MINUTE);
  expect(service.calls).toHaveLength(1);
  await comeBackAfter(MINUTE);
  expect(service.calls).toHaveLength(2);

  await rerender({ signedIn: false });
  await comeBackAfter(15 * MINUTE);
  expect(service.calls).toHaveLength(2);
  await rerender({ signedIn: true });
  await jest.advanceTimersByTimeAsync(0);
  expect(service.calls).toHaveLength(3);
  warn.mockRestore();
});

test('a phone that can not tell who it is registers nothing', async () => {
  // The identity fails before the request is made, so the attempt ends in a warning.
  mockIdentity.provisional = true;
  const warn = jest.spyOn(console, 'warn').mockReturnValue();
  await renderHook(() => useSelfDeviceRegistration(true));
  await jest.advanceTimersByTimeAsync(0);
  expect(service.calls).toEqual([]);
  expect(warn).toHaveBeenCalledTimes(1);
  warn.mockRestore();
});

test('a phone whose removal was answered by nobody stays off the list until the next sign-in', async () => {
  service.on('DELETE /machines/this', 'unreachable');
  // The mark is stored before the request goes out, so it holds although the deletion fails, and
  // even the forced attempt below respects it.
  await expect(unlistThisDevice('this')).rejects.toThrow();
  await renderHook(() => useSelfDeviceRegistration(true));
  await jest.advanceTimersByTimeAsync(0);
  expect(service.calls).toEqual(['DELETE /machines/this']);
});
