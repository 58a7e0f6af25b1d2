import { setApiToken } from '#/api/apiClient';
import { FakeService } from '../../tests/unit/FakeService';
import { stored } from '../../tests/unit/secureStorage';
import { extractPushData, shouldPresentInForeground } from './notificationData';
import {
  applyPushSideEffects,
  handlePushNavigation,
  setAuthCheckHandler,
  setPushNavigationHandler,
  setupPushResponseListener,
  triggerAuthCheck,
} from './notifications';
import { defaultPushEnv, registerPushDevice, unregisterPushDevice } from './pushDevice';

jest.mock('#/platform/storage/secureStorage', () =>
  jest.requireActual('../../tests/unit/secureStorage'),
);
const mockPhone = {
  physical: true,
  permission: 'granted',
  answer: 'denied',
  tap: (_notification: { data: unknown; remoteBody: unknown }) => {},
};
jest.mock('#/platform/device/deviceFacts', () => ({
  get isPhysicalDevice() {
    return mockPhone.physical;
  },
  androidId: () => null,
}));
jest.mock('#/platform/notifications/notifications', () => ({
  createAlertChannel: async () => {
    throw new Error('no channels');
  },
  notificationPermission: async () => mockPhone.permission,
  askNotificationPermission: async () => mockPhone.answer,
  pushToken: async () => 'push-token',
  decideWhatShows: () => undefined,
  onNotification: () => () => undefined,
  onNotificationTap: (listener: typeof mockPhone.tap) => {
    mockPhone.tap = listener;
    return () => undefined;
  },
}));

const request = { kind: 'connection_request' };

test.each([
  ['its own data', request, undefined, request, true],
  ['data in a text', { body: JSON.stringify(request) }, undefined, request, true],
  [
    'data beside a plain text',
    { body: 'Hi', kind: 'x' },
    undefined,
    { body: 'Hi', kind: 'x' },
    false,
  ],
  ['the data of its push message', {}, JSON.stringify(request), request, true],
  ['an empty push message', null, '{}', undefined, false],
  ["the phone's own event", { type: 'sessionEvent' }, undefined, { type: 'sessionEvent' }, true],
  ['a silent check', { kind: 'auth_check' }, undefined, { kind: 'auth_check' }, false],
])('a notification with %s', (_name, data, remoteBody, payload, shows) => {
  const found = extractPushData({ data, remoteBody });
  expect(found).toEqual(payload);
  expect(shouldPresentInForeground(found)).toBe(shows);
});

test('one silent check asks once, however often it is reported', () => {
  jest.useFakeTimers({ now: 1_000_000 });
  const check = jest.fn();
  triggerAuthCheck();
  setAuthCheckHandler(check);
  applyPushSideEffects({ kind: 'auth_check' });
  applyPushSideEffects({ kind: 'auth_check' });
  jest.advanceTimersByTime(1999);
  applyPushSideEffects({ kind: 'auth_check' });
  expect(check).toHaveBeenCalledTimes(1);
  // Somebody sets the phone's clock back.
  jest.setSystemTime(0);
  jest.advanceTimersByTime(1);
  applyPushSideEffects({ kind: 'auth_check' });
  expect(check).toHaveBeenCalledTimes(2);
  setAuthCheckHandler(null);
});

test('a tap leads to the device list', () => {
  const go = jest.fn();
  setPushNavigationHandler(go);
  setupPushResponseListener();
  mockPhone.tap({ data: request, remoteBody: undefined });
  expect(go).toHaveBeenLastCalledWith('devices', request);
  setPushNavigationHandler(null);
  expect(handlePushNavigation()).toBe('devices');
  expect(go).toHaveBeenCalledTimes(1);
});

describe('this device', () => {
  let service: FakeService;
  const settle = () => jest.advanceTimersByTimeAsync(100);
  const REGISTER = 'POST /push/devices';

  beforeEach(() => {
    jest.useFakeTimers();
    stored.clear();
    service = new FakeService();
    setApiToken('account');
    Object.assign(mockPhone, { physical: true, permission: 'granted' });
    jest.spyOn(console, 'log').mockReturnValue();
    jest.spyOn(console, 'warn').mockReturnValue();
  });
  afterEach(() => jest.restoreAllMocks());

  test.each([
    ['an emulator', { physical: false }],
    ['a refused permission', { permission: 'undetermined', answer: 'denied' }],
  ])('is not registered with %s', async (_name, phone) => {
    Object.assign(mockPhone, phone);
    expect(await registerPushDevice(defaultPushEnv)).toBeNull();
    expect(service.calls).toEqual([]);
  });

  test('is registered, and removed at sign-out, its ID escaped', async () => {
    service.on(REGISTER, { status: 200, body: { id: 'a/b' } });
    const registered = registerPushDevice(defaultPushEnv);
    await settle();
    expect(await registered).toBe('a/b');
    expect(service.last(REGISTER).body).toEqual({
      token: 'push-token',
      platform: 'android',
      machineClientId: stored.get('zqr_client_id'),
    });
    service.on('DELETE /push/devices/a%2Fb', 'unreachable');
    await unregisterPushDevice();
    expect(stored.has('zqr_push_device_id')).toBe(false);
    service.requests.length = 0;
    await unregisterPushDevice();
    expect(service.calls).toEqual([]);
  });

  test('does not stay with an account that is left while it is being registered', async () => {
    const registered = registerPushDevice(defaultPushEnv);
    await settle();
    const left = unregisterPushDevice();
    service.on('DELETE /push/devices/late', { status: 204 });
    service.last(REGISTER).answer({ status: 200, body: { id: 'late' } });
    await settle();
    await Promise.all([registered, left]);
    expect(service.calls).toEqual([REGISTER, 'DELETE /push/devices/late']);

    const asked = registerPushDevice({
      ...defaultPushEnv,
      getToken: async () => {
        await unregisterPushDevice();
        return 'push-token';
      },
    });
    await settle();
    expect(await asked).toBeNull();
    expect(service.calls).toHaveLength(2);
  });
});
