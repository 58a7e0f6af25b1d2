// A sharing run in the whole app: what overtakes its start, what it says when it fails, who waits.
import { act, fireEvent, screen } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';
import { triggerSessionRevoked } from '#/api/apiClient';
import { Store } from '#/common/Store';
import { clearStation, saveStation } from '#/station/stationStore';
import { type FakeService, jwt } from '../../../tests/unit/FakeService';
import { holdClock } from '../../../tests/unit/holdClock';
import { capture } from '../../../tests/unit/native/nativeCapture';
import { phone, refusedPermissions } from '../../../tests/unit/native/nativeDevice';
import { notices, tapNotice } from '../../../tests/unit/native/nativeNotifications';
import { peers } from '../../../tests/unit/native/nativeWebRtc';
import {
  accept,
  holdScreenConsent,
  letIn,
  NOTHING,
  openHostScreen,
  pressStart,
  serverAnswers,
  serverSays,
  setAppState,
  shows,
  startSharing,
  viewerAsks,
  viewerConnects,
  whatLives,
} from '../../../tests/unit/sharedPhone';
import { press, settle, sockets, startApp } from '../../../tests/unit/wholeApp';

holdClock();

const RELAY = 'POST /turn/config';

test.each([
  ['told too late for the start', 'unreachable'],
  // The phone's clock says that it holds for another hour.
  ['refused with the token that was held', { status: 401 }],
] as const)('a relay that was %s serves the viewers all the same', async (_what, answer) => {
  const relay = { urls: ['turn:t.example'], username: 'u', credential: 'c' };
  const service = await openHostScreen();
  service.on(RELAY, answer);
  await pressStart();
  await serverAnswers();
  await settle(1000);
  service.on(RELAY, { status: 200, body: relay });
  await settle(16_000);
  await letIn('ada');
  expect(peers[0]?.configuration).toMatchObject({ iceServers: [{}, relay] });
});

describe('a start that is overtaken leaves nothing, whatever answers afterwards', () => {
  /** Each makes the start wait somewhere, and gives the way to let it go on. */
  const waits: Record<string, (service: FakeService) => () => Promise<void>> = {
    'the relay': (service) => {
      service.hold(RELAY);
      return async () => service.last(RELAY).answer({ status: 503 });
    },
    "Android's question": () => {
      const answer = holdScreenConsent();
      return () => answer(true);
    },
    'the signalling server': () => serverAnswers,
  };
  const overtakers = {
    Stop: () => press('Stop sharing'),
    'a sign-out': () => act(async () => triggerSessionRevoked()),
    "the app's end": () => screen.unmount(),
  };

  for (const [what, wait] of Object.entries(waits)) {
    test.each(Object.entries(overtakers))(`%s, while it waits for ${what}`, async (_, overtake) => {
      const service = await openHostScreen();
      const goOn = wait(service);
      await pressStart();
      expect(shows('Starting…')).toBe(true);
      const registrations = () => service.calls.filter((call) => call.endsWith('/register')).length;
      const before = { lines: sockets.length, registrations: registrations() };

      await overtake();
      await goOn();
      await settle(1000);
      expect(whatLives()).toEqual(NOTHING);
      expect({ lines: sockets.length, registrations: registrations() }).toEqual(before);
    });
  }

  test('a sign-out takes the hint away that stood before it', async () => {
    await openHostScreen();
    await press('Start sharing');
    expect(shows('Share the entire screen')).toBe(true);
    await act(async () => triggerSessionRevoked());
    await settle();
    expect([shows('Share the entire screen'), capture.tracks]).toEqual([false, []]);
  });

  test('and takes nothing from the start that follows it', async () => {
    const service = await openHostScreen();
    service.hold(RELAY);
    await pressStart();
    const first = service.last(RELAY);
    await press('Stop sharing');
    service.on(RELAY, { status: 503 });
    await pressStart();
    await serverAnswers();
    const ada = await letIn('ada');

    first.answer({ status: 503 });
    await settle();
    expect([ada.sees(), shows('Screen shared'), capture.tracks.length]).toEqual([
      'screen',
      true,
      1,
    ]);
  });
});

test.each<[string, () => unknown, () => unknown, RegExp]>([
  [
    'the screen is refused',
    () => Object.assign(capture, { screenConsent: async () => false }),
    () => {},
    /Screen sharing was declined/,
  ],
  [
    'the camera is refused',
    () => refusedPermissions.add('android.permission.CAMERA') && press('Camera'),
    () => {},
    /Camera access was denied/,
  ],
  [
    'the server is out of reach',
    () => {},
    () => serverSays('connect_error', new Error('websocket error')),
    /^Connection error/,
  ],
])('when %s, the start says so and can be tried again', async (_, before, after, says) => {
  await openHostScreen();
  await before();
  await pressStart();
  await after();
  expect([shows(says), shows('Start sharing'), whatLives()]).toEqual([true, true, NOTHING]);

  refusedPermissions.clear();
  capture.screenConsent = async () => true;
  await pressStart();
  await serverAnswers();
  expect([shows(says), shows('Online, waiting for a connection')]).toEqual([false, true]);
});

test("an ID that is another account's makes the phone unreachable, unless somebody is in", async () => {
  const service = await openHostScreen();
  const message = 'Already registered to another account';
  service.on('POST /machines/register', { status: 409, body: { message } });
  await pressStart();
  await serverAnswers();
  expect(shows('This device belongs to another account')).toBe(true);
  const ada = await letIn('ada');
  await serverSays('error', { code: 'host_id_owned' });
  expect(['Screen shared', 'Unreachable'].map(shows)).toEqual([true, false]);
  await ada.leave();
  expect(['Unreachable', 'This device belongs to another account'].map(shows)).toEqual([
    true,
    false,
  ]);

  service.on('POST /machines/register', { status: 204 });
  await serverSays('client:registered', {});
  expect(
    ['Online, waiting for a connection', 'This device belongs to another account'].map(shows),
  ).toEqual([true, false]);
});

test('viewers are asked about in turn, each with the time that is really left', async () => {
  const service = await startSharing();
  const decisions = () =>
    service.requests
      .filter(({ call }) => call === 'POST /sessions/consent')
      .map(({ body }) => body);
  await viewerAsks('ada');
  expect(shows('Declined automatically in 30 s')).toBe(true);
  await viewerAsks('bob');
  await settle(12_000);
  await fireEvent(screen.getByLabelText('Connection request'), 'requestClose');
  await settle();
  expect(['Request from: bob@example.org', /in 18 s/].map(shows)).toEqual([true, true]);

  await settle(19_000);
  expect([shows(/Request from/), peers.length]).toEqual([false, 0]);
  expect(decisions()).toMatchObject([
    { accepted: false, viewerId: 'v-ada', requesterEmail: 'ada@example.org', reason: 'declined' },
    { accepted: false, viewerId: 'v-bob', reason: 'timeout' },
  ]);

  await viewerAsks('eve');
  await serverSays('session:terminated');
  expect([shows(/Request from/), decisions().length]).toEqual([false, 2]);
});

test("an organisation that answers late doesn't lend its name to another's request", async () => {
  const service = await startSharing();
  await viewerAsks('ada', { brandingOrgId: 'clinic' });
  await viewerAsks('eve', { viewerId: 'v-ada' });
  const body = { name: 'The Clinic' };
  service.last('GET /organizations/clinic/branding-public').answer({ status: 200, body });
  await settle();
  expect(['Request from: eve@example.org', /The Clinic/].map(shows)).toEqual([true, false]);
});

test('a notice calls the user back to a screen that Android has taken, while viewers wait for it', async () => {
  await startSharing();
  const ada = await letIn('ada');
  await setAppState('background');
  // A phone that is being locked loses its screen at once.
  notices.isAppAsked = true;
  await act(async () => capture.tracks.at(-1)?.end());
  await settle();
  const calls = () =>
    [...notices.shown.values()].filter(({ content }) => /allow screen/.test(content.title ?? ''));
  expect(calls()).toHaveLength(1);
  await ada.leave();
  expect(calls()).toHaveLength(0);
  await viewerAsks('bob', { unattended: true });
  expect(calls()).toHaveLength(1);
});

test("no notice lies over Android's question, which a tap on it would close", async () => {
  await openHostScreen();
  notices.shown.clear();
  const start = holdScreenConsent();
  await pressStart();
  await setAppState('background');
  await serverAnswers();
  await viewerAsks('ada');
  expect(notices.shown.size).toBe(0);
  await start(true);
  await setAppState('active');
  await accept();
  const ada = await viewerConnects();

  await act(async () => capture.tracks.at(-1)?.end());
  await settle();
  const again = holdScreenConsent();
  await press('Start sharing');
  await setAppState('background');
  notices.shown.clear();
  await ada.say({ type: 'chat', text: 'Press Start now' });
  expect([capture.isAskingForScreen, notices.shown.size]).toEqual([true, 0]);
  await again(true);
  await setAppState('active');
  expect([ada.sees(), shows('Press Start now')]).toEqual(['screen', true]);
});

test('a tap on the notice of a request says so when it has expired', async () => {
  await startSharing();
  await setAppState('background');
  await viewerAsks('ada');
  const [notice] = notices.shown.values();
  const tap = () => act(async () => notice && tapNotice(notice));
  await tap();
  expect(shows('Request expired')).toBe(false);
  await press('Decline');
  await tap();
  expect(shows('Request expired')).toBe(true);
});

test('everybody who is in is named with their rights, and keeps the user from connecting', async () => {
  await startSharing();
  const ada = await letIn('ada');
  const bob = await letIn('bob');
  await ada.say({ type: 'view_only', on: true });
  await bob.say({ type: 'perm_level', level: 'no_files_clipboard' });
  const chips = ['ada@example.org', 'bob@example.org', /1 viewer \(view/, /1 restricted viewer/];
  expect(chips.map(shows)).toEqual([true, true, true, true]);
  await bob.leave();
  expect(chips.map(shows)).toEqual([true, false, true, false]);
  await press('Show activity');
  expect(screen.getAllByText(/@example.org (joined|left)/).map(({ children }) => children)).toEqual(
    [['bob@example.org left'], ['bob@example.org joined'], ['ada@example.org joined']],
  );

  await act(async () => DeviceEventEmitter.emit('hardwareBackPress'));
  await settle();
  expect(shows(/is watching this phone's screen/)).toBe(true);
  await press(/^Office/);
  expect([shows('This device is being controlled'), ada.sees()]).toEqual([true, 'screen']);
});

test("the phone's clipboard is offered to whoever may have it, and an empty one is not sent", async () => {
  await startSharing();
  const isOffered = () =>
    !screen.queryByRole('button', { name: 'Send clipboard to computer', disabled: true });
  expect(isOffered()).toBe(false);
  const ada = await letIn('ada');
  await press('Send clipboard to computer');
  expect([ada.heard('clipboard'), shows("The phone's clipboard is empty")]).toEqual([[], true]);
  await press('OK');
  phone.clipboard = 'Wi-Fi: kitchen42';
  await press('Send clipboard to computer');
  expect(ada.heard('clipboard')).toEqual([{ type: 'clipboard', text: 'Wi-Fi: kitchen42' }]);
  await ada.say({ type: 'perm_level', level: 'no_files_clipboard' });
  expect(isOffered()).toBe(false);
});

test('however much viewers say at once, the screens are drawn once', async () => {
  await startSharing();
  const ada = await letIn('ada');
  const hid = ada.peer.channel('hid');
  const draw = jest.spyOn(Store.prototype, 'set');
  await act(async () => {
    for (let line = 1; line <= 50; line += 1) hid.say({ type: 'chat', text: `line ${line}` });
    for (let turn = 1; turn <= 49; turn += 1) hid.say({ type: 'view_only', on: turn % 2 === 1 });
  });
  await settle();
  expect(draw).toHaveBeenCalledTimes(1);
  await press('Chat (9+)');
  expect(['line 1', 'line 50', '1 viewer (view only)'].map(shows)).toEqual([true, true, true]);
});

test('a client station shares in its own name, for as long as it is one', async () => {
  const claims = { sub: 'owner', exp: Date.now() / 1000 + 3600 };
  const token = jwt(claims);
  const service = await startApp();
  service.on('POST /machines/host/register', { status: 200, body: { clientStation: true } });
  await act(() => saveStation({ machineId: 'm', clientId: '123456789' }, token, 'secret'));
  await settle();
  expect(shows('Device name')).toBe(false);
  await pressStart();
  await serverAnswers();
  await viewerAsks('ada');
  await accept();
  await viewerConnects();
  const calls = [RELAY, 'POST /machines/host/register', 'POST /sessions/consent'];
  expect(calls.map((call) => service.last(call).bearer)).toEqual([token, token, token]);

  await act(clearStation);
  await settle(300);
  expect(whatLives()).toEqual(NOTHING);
});
