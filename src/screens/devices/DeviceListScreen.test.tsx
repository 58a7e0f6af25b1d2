import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter, Dimensions, StyleSheet, Text } from 'react-native';
import { triggerSessionRevoked } from '#/api/apiClient';
import { AuthProvider, useAuth } from '#/auth/AuthProvider';
import { HostProvider } from '#/host/HostProvider';
import { clearStation, saveStation } from '#/station/stationStore';
import { startTechnicianSession } from '#/station/technicianSession';
import { InApp } from '#/ui/InApp';
import { noteTap } from '#/ui/SecondTapShield';
import { setAppActive } from '../../../tests/unit/appState';
import { FakeService, type HeldRequest, jwt } from '../../../tests/unit/FakeService';
import { camera } from '../../../tests/unit/qrCamera';
import { stored } from '../../../tests/unit/secureStorage';
import { stopsIn } from '../../../tests/unit/talkBack';
import { DeviceListScreen } from './DeviceListScreen';

jest.mock('#/platform/storage/secureStorage', () =>
  jest.requireActual('../../../tests/unit/secureStorage'),
);
jest.mock('#/platform/notifications/notifications', () => ({
  onNotificationTap: () => () => undefined,
  createAlertChannel: async () => undefined,
  notificationPermission: async () => 'denied',
  decideWhatShows: () => undefined,
  onNotification: () => () => undefined,
}));
jest.mock('#/platform/device/appState', () => jest.requireActual('../../../tests/unit/appState'));
jest.mock('#/platform/capture/QrCamera', () => jest.requireActual('../../../tests/unit/qrCamera'));

const OWN_ID = '999999999';
const LIST = 'GET /machines';
const REFRESH = 'POST /auth/refresh';
const GUEST = 'POST /guest/sessions/111111111/verify';
const PASSWORD = 'POST /machines/client/111111111/unattended/verify';

const machine = (clientId: string, name: string, more = {}) => ({
  id: `id/${clientId}`,
  clientId,
  name,
  platform: 'windows',
  isOnline: true,
  ...more,
});
const listed = (...machines: unknown[]) => ({ status: 200, body: { data: machines } });
const PC = machine('222222222', 'PC');
const ATTIC = machine('333333333', 'Attic');
const REFRESH_MS = 8000;
/** A token that is good for as many seconds more. */
const bearer = (name: string, seconds = 3600) => {
  const exp = Math.floor(Date.now() / 1000) + seconds;
  return jwt({ exp }, name);
};
const tokens = (name: string) => ({
  status: 200,
  body: { accessToken: bearer(name), refreshToken: name },
});

const settle = (ms = 50) => act(() => jest.advanceTimersByTimeAsync(ms));
/** Presses the button of that name; of several, the one at that place. */
const press = async (name: string | RegExp, at = 0) => {
  const button = screen.getAllByRole('button', { name }).at(at);
  if (!button) throw new Error(`There is no button ${name} at ${at}`);
  await fireEvent.press(button);
  await settle();
};

let service: FakeService;
const onConnect = jest.fn();
const go = jest.fn();

/** As the shell does it: the list shows while somebody is signed in. */
function SignedIn() {
  const { accessToken, isSigningOut } = useAuth();
  if (isSigningOut) return null;
  if (!accessToken) return <Text>signed out</Text>;
  const callbacks = { onSettings: go, onHost: go, onContacts: go, onHistory: go };
  return <DeviceListScreen {...callbacks} onConnect={onConnect} onShowInterventions={go} />;
}

async function mount() {
  const view = await render(
    <InApp>
      <AuthProvider>
        <HostProvider>
          <SignedIn />
        </HostProvider>
      </AuthProvider>
    </InApp>,
  );
  await settle();
  return view;
}

/** Opens the list; what it asks for after its first answer waits for the test. */
async function open(...machines: unknown[]) {
  const view = await mount();
  await answer(LIST, listed(...machines));
  return view;
}

beforeAll(() => jest.useFakeTimers());
beforeEach(async () => {
  jest.clearAllMocks();
  jest.spyOn(console, 'warn').mockReturnValue();
  const cleared = clearStation();
  await settle(200);
  await cleared;
  stored.clear();
  stored.set('zqr_client_id', OWN_ID);
  stored.set('zqr_refresh_token', 'kept');
  service = new FakeService();
  service.on(REFRESH, tokens('a'));
  service.on('GET /organizations', { status: 200, body: [] });
  service.on('POST /auth/logout', { status: 204 });
});

const answer = async (call: string, ...answers: Parameters<HeldRequest['answer']>) => {
  service.last(call).answer(...answers);
  await settle();
};
const machinesShown = () =>
  screen
    .queryAllByRole('button', { name: /— (on|off)line$/ })
    .map((row) => row.props.accessibilityLabel);
const type = (label: string, text: string) =>
  fireEvent.changeText(screen.getByLabelText(label), text);

test('a screen reader hears each machine once, and whose each of its buttons is', async () => {
  await open(PC, machine('333333333', 'Attic', { isOnline: false }));
  const stops = stopsIn(screen.container);
  expect(stops.slice(stops.indexOf('PC — online')).filter((stop) => /PC|Attic/.test(stop))).toEqual(
    [
      ...['PC — online', 'Device history, PC', 'Remove, PC'],
      ...['Attic — offline', 'Wake, Attic', 'Device history, Attic', 'Remove, Attic'],
    ],
  );
});

test('a computer that was woken yesterday can be woken again today', async () => {
  await open(PC, machine('333333333', 'Attic', { isOnline: false }));
  const look = async (awayMs: number) => {
    await act(async () => setAppActive(false));
    await settle(awayMs);
    await act(async () => setAppActive(true));
    const isSaid = screen.queryByText(/^Request sent/) !== null;
    return [isSaid, screen.getByRole('button', { name: 'Wake' }).props.accessibilityState.disabled];
  };
  await press('Wake');
  await answer('POST /machines/id%2F333333333/wake', { status: 204 });
  expect(await look(5000)).toEqual([true, true]);
  expect(await look(12 * 3_600_000)).toEqual([false, false]);
});

test('of two answers the one asked for later counts, whichever comes last', async () => {
  await open(PC);
  await settle(REFRESH_MS);
  const early = service.last(LIST);
  await settle(REFRESH_MS);
  await answer(LIST, listed(PC, ATTIC));
  early.answer(listed());
  await settle();
  expect(machinesShown()).toEqual(['Attic — online', 'PC — online']);
});

test('a service that never answers is given up, and can be asked again', async () => {
  await mount();
  const first = service.last(LIST);
  await settle(20_000);
  expect(first.signal?.aborted).toBe(true);
  await press('Retry');
  await answer(LIST, listed(PC));
  expect(machinesShown()).toEqual(['PC — online']);
});

test('a keyboard that closes during a retry gives the hidden cards back', async () => {
  await mount();
  await answer(LIST, 'unreachable');
  const keyboard = (event: string) =>
    act(async () =>
      DeviceEventEmitter.emit(event, { endCoordinates: { screenY: 400, height: 300 } }),
    );
  await keyboard('keyboardDidShow');
  expect(screen.queryByText(/Share this/)).toBeNull();
  await press('Retry');
  await keyboard('keyboardDidHide');
  await answer(LIST, listed(PC));
  expect(screen.getByText(/Share this/)).toBeTruthy();
});

test('a machine that is listed twice shows once, and an unreadable date not at all', async () => {
  await open(PC, PC, machine('333333333', 'Attic', { isOnline: false, lastSeenAt: 'soon' }));
  expect(machinesShown()).toEqual(['PC — online', 'Attic — offline']);
  expect(screen.queryByText(/NaN/)).toBeNull();
});

test('a machine being removed stays away, and comes back when that failed', async () => {
  await open(PC, ATTIC);
  await settle(REFRESH_MS);
  await press('Remove', 1);
  await press('Remove', -1);
  await answer(LIST, listed(PC, ATTIC));
  expect(machinesShown()).toEqual(['Attic — online']);
  await answer('DELETE /machines/id%2F222222222', { status: 500 });
  await answer(LIST, listed(PC, ATTIC));
  expect(screen.getByText(/Can't reach the server/)).toBeTruthy();
  await answer(LIST, listed(PC, ATTIC));
  expect(machinesShown()).toEqual(['Attic — online', 'PC — online']);
  expect(screen.queryByText(/Can't reach the server/)).toBeNull();
  expect(screen.getByText('Something went wrong. Try again.')).toBeTruthy();
});

test('a removal whose answer alone was lost has not failed', async () => {
  await open(PC, ATTIC);
  await press('Remove', 1);
  await press('Remove', -1);
  await answer('DELETE /machines/id%2F222222222', 'unreachable');
  await answer(LIST, listed(ATTIC));
  expect(machinesShown()).toEqual(['Attic — online']);
  expect(screen.queryByText(/Something went wrong|Can't reach the server/)).toBeNull();
});

test('a removal that ends after the list has closed asks for no list', async () => {
  const { unmount } = await open(PC);
  await press('Remove');
  await press('Remove', -1);
  await unmount();
  const asked = service.calls.length;
  await answer('DELETE /machines/id%2F222222222', { status: 204 });
  expect(service.calls.slice(asked)).toEqual([]);
});

test('what a finger finds because the list has just moved is not pressed', async () => {
  await open(ATTIC, PC);
  const attic = machine('333333333', 'Attic', { isOnline: false });
  await settle(REFRESH_MS);
  const row = screen.getByRole('button', { name: 'PC — online' });
  const touch = { persist: go, currentTarget: { measure: go }, nativeEvent: { pageX: 0 } };
  await fireEvent(row, 'responderGrant', touch);
  await answer(LIST, listed(attic, PC));
  await settle(600);
  await fireEvent(row, 'responderRelease', touch);
  expect(onConnect).not.toHaveBeenCalled();

  await settle(REFRESH_MS);
  await answer(LIST, listed(ATTIC, PC));
  await press('PC — online');
  expect(onConnect).not.toHaveBeenCalled();
  await settle(500);
  await press('PC — online');
  expect(onConnect).toHaveBeenCalledTimes(1);

  await settle(REFRESH_MS);
  await answer(LIST, listed(ATTIC, PC, machine('444444444', 'Zoo')));
  await press('Zoo — online');
  await press('PC — online');
  expect(onConnect).toHaveBeenCalledTimes(2);
});

test('a press without a finger counts, whatever the last finger began', async () => {
  await open(ATTIC, PC);
  const row = screen.getByRole('button', { name: 'PC — online' });
  const touch = { persist: go, currentTarget: { measure: go }, nativeEvent: { pageX: 0 } };
  // The finger goes on to scroll the list.
  await fireEvent(row, 'responderGrant', touch);
  await fireEvent(row, 'responderTerminate', touch);
  await settle(REFRESH_MS);
  await answer(LIST, listed(PC));
  await settle(500);
  await press('PC — online');
  expect(onConnect).toHaveBeenCalledTimes(1);
});

test('a second tap on Retry reaches nothing of what came to its place', async () => {
  await mount();
  await answer(LIST, 'unreachable');
  noteTap(300, 200);
  await press('Retry');
  await settle(400);
  expect(screen.queryByTestId('second tap')).toBeNull();
  await answer(LIST, listed(PC));
  expect(screen.getByTestId('second tap')).toBeTruthy();
  await settle(400);
});

test('what comes to where something else was takes no press either', async () => {
  stored.set('zqr_app_settings_v1', JSON.stringify({ lastHostId: PC.clientId }));
  await mount();
  await answer(LIST, 'unreachable');
  await settle(1000);
  await press('Retry');
  await answer(LIST, listed(PC));
  const pressBoth = async () => {
    await press(/^Reconnect/);
    await press('PC — online');
  };
  await pressBoth();
  expect(onConnect).not.toHaveBeenCalled();
  await settle(500);
  await pressBoth();
  expect(onConnect).toHaveBeenCalledTimes(2);

  await settle(REFRESH_MS);
  await answer(LIST, listed({ ...PC, isOnline: false }));
  await settle(REFRESH_MS);
  await answer(LIST, listed(PC));
  await press(/^Reconnect/);
  expect(onConnect).toHaveBeenCalledTimes(2);
});

test('a row that turns out taller tells of all that are like it, before they move the list', async () => {
  const phone = { width: 412, height: 900, scale: 3, fontScale: 1 };
  await act(async () => Dimensions.set({ window: phone, screen: phone }));
  const off = { isOnline: false, lastSeenAt: '2026-01-01T00:00:00Z' };
  await open({ ...ATTIC, ...off }, { ...PC, ...off });
  const row = (name: string) => screen.getByRole('button', { name: `${name} — offline` }).parent;
  const heightOf = (name: string) => StyleSheet.flatten(row(name)?.props.style).minHeight;
  const height = heightOf('Attic');
  const attic = row('Attic');
  if (!attic) throw new Error('There is no row');
  await fireEvent(attic, 'layout', { nativeEvent: { layout: { height: height + 17 } } });
  expect([heightOf('Attic'), heightOf('PC')]).toEqual([height + 19, height + 19]);
});

test('machines keep their places while one of them is being chosen', async () => {
  await open(ATTIC, PC);
  await press('Choose from my devices');
  await settle(REFRESH_MS);
  await answer(LIST, listed({ ...ATTIC, isOnline: false }, PC));
  const choices = screen.getAllByRole('button', { name: / · \d{9} · / });
  expect(choices.map((choice) => choice.props.accessibilityLabel)).toEqual([
    expect.stringMatching(/^Attic/),
    expect.stringMatching(/^PC/),
  ]);
});

test('how devices come into the list is told until there is another one than this', async () => {
  const howTo = () => screen.queryByText(/Install the Tresolva desktop app/) !== null;
  await open();
  expect(howTo()).toBe(true);
  await settle(REFRESH_MS);
  await answer(LIST, listed(machine(OWN_ID, 'Me')));
  expect(howTo()).toBe(true);
  await settle(REFRESH_MS);
  await answer(LIST, listed(machine(OWN_ID, 'Me'), PC));
  expect(howTo()).toBe(false);
});

test('a 401 signs out only when the session is over', async () => {
  await open(PC);
  service.on(REFRESH, 'unreachable');
  service.on(LIST, { status: 401 });
  await settle(REFRESH_MS);
  expect(machinesShown()).toEqual(['PC — online']);
  service.on(REFRESH, tokens('b'));
  await settle(REFRESH_MS);
  expect(screen.getByText('signed out')).toBeTruthy();
});

test('while the service has not yet heard of a sign-out, nothing else can be done', async () => {
  await open(PC);
  service = new FakeService();
  await press('Sign out');
  await press('Sign out', -1);
  expect(screen.queryAllByRole('button')).toEqual([]);
  await answer('POST /auth/logout', { status: 204 });
  expect(screen.getByText('signed out')).toBeTruthy();
});

test('a question that the list asks goes with the list', async () => {
  await open(PC);
  await press('Remove');
  expect(screen.getByText('Remove this device')).toBeTruthy();
  await act(async () => triggerSessionRevoked());
  expect(screen.getByText('signed out')).toBeTruthy();
  expect(screen.queryByText('Remove this device')).toBeNull();
});

describe('a check that answers too late changes nothing', () => {
  const check = async (field: string, label: string, text: string) => {
    await press(field);
    // As a Persian keyboard writes it.
    await type('Manual entry (9-digit ID)', '\u06F1'.repeat(9));
    await type(label, text);
    await press('Connect');
  };

  test('another road has opened a session', async () => {
    await open(PC);
    await check('Use a Tresolva Brisk code', 'Tresolva Brisk code', 'ab3 9kf');
    const late = service.last(GUEST);
    expect(late.body).toEqual({ code: 'AB39KF' });
    await press('PC — online');
    late.answer({ status: 200, body: { guestToken: 'g' } });
    await settle();
    expect(onConnect).toHaveBeenCalledTimes(1);
    expect(onConnect).toHaveBeenCalledWith(expect.objectContaining({ hostId: '222222222' }));
    expect(screen.getByDisplayValue('AB3-9KF')).toBeTruthy();
  });

  test('the list has closed', async () => {
    const { unmount } = await open(PC);
    await check('Use unattended access', 'Unattended access password', 'secret');
    await unmount();
    await answer(PASSWORD, { status: 200, body: { unattendedToken: 'u' } });
    expect(onConnect).not.toHaveBeenCalled();
    expect(stored.get('zqr_app_settings_v1')).toBeUndefined();
  });
});

test('one code a scan opens one session, with a machine of the list', async () => {
  await open(PC, machine(OWN_ID, 'Me'));
  const scan = async (...texts: string[]) => {
    await press('Scan a QR code');
    await act(async () => {
      for (const text of texts) camera.onRead(text);
    });
  };
  await scan('https://example.org', 'zqr://connect/222222222', 'zqr://connect/222222222');
  expect(onConnect).toHaveBeenCalledTimes(1);
  await scan('zqr://connect/123456789');
  expect(screen.getByText('Unknown device')).toBeTruthy();
  await press('OK');
  await scan(`zqr://connect/${OWN_ID}`);
  expect(screen.getByText('This is your device')).toBeTruthy();
  await press('OK');
  expect(onConnect).toHaveBeenCalledTimes(1);
});

test('a client station shows only what it may open', async () => {
  const saved = saveStation({ machineId: 'm', clientId: OWN_ID }, bearer('machine'), 'secret');
  await settle(200);
  await saved;
  await mount();
  await act(async () => startTechnicianSession(bearer('technician'), 900, 't@example.org'));
  await answer(LIST, listed(PC));
  expect(machinesShown()).toEqual(['PC — online']);
  for (const closed of ['Contacts', 'Session history', 'Device history', /client station/]) {
    expect(screen.queryByRole('button', { name: closed })).toBeNull();
  }
  await press('PC — online');
  expect(onConnect).toHaveBeenCalledWith(
    expect.objectContaining({ jwtToken: expect.stringMatching(/^technician/) }),
  );
});
