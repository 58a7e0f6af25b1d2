// Who comes in unasked, through the whole app.
import { act, fireEvent, screen } from '@testing-library/react-native';
import { triggerSessionRevoked } from '#/api/apiClient';
import { saveStation } from '#/station/stationStore';
import { jwt } from '../../tests/unit/FakeService';
import { holdClock } from '../../tests/unit/holdClock';
import { capture } from '../../tests/unit/native/nativeCapture';
import { keyStore } from '../../tests/unit/native/nativeDevice';
import { notices, tapNotice } from '../../tests/unit/native/nativeNotifications';
import { peers } from '../../tests/unit/native/nativeWebRtc';
import {
  holdScreenConsent,
  pressStart,
  serverAnswers,
  setAppState,
  shows,
  startSharing,
  viewerAsks,
  viewerConnects,
} from '../../tests/unit/sharedPhone';
import { press, settle, signIn, startApp } from '../../tests/unit/wholeApp';

holdClock();

test('auto-accept is off for everybody but whoever switched it on', async () => {
  keyStore.set('zqr_app_settings_v1', JSON.stringify({ autoAccept: true }));
  const service = await startSharing();
  await viewerAsks('ada');
  expect([peers.length, shows('Request from: ada@example.org')]).toEqual([0, true]);
  await press('Decline');

  await press(/^Back/);
  await press('Settings');
  const row = screen.getByRole('switch', { name: 'Accept connections automatically' });
  expect(row).not.toBeChecked();
  await fireEvent.press(row);
  await settle();
  await viewerAsks('ada');
  expect([peers.length, shows(/Request from/)]).toEqual([1, false]);

  await act(async () => triggerSessionRevoked());
  await settle(1000);
  const accessToken = jwt({ sub: 'bob', exp: Math.floor(Date.now() / 1000) + 3600 });
  service.on('POST /auth/login', { status: 200, body: { accessToken, refreshToken: 'r' } });
  await signIn();
  await press('Open sharing for this phone');
  await pressStart();
  await serverAnswers();
  await viewerAsks('ada');
  expect([peers.length, shows('Request from: ada@example.org')]).toEqual([1, true]);
});

describe('a phone that is left to be reached, and whose screen Android has taken,', () => {
  const reachable = 'This phone can be reached from a computer';
  const calls = () =>
    [...notices.shown].filter(([, { content }]) => /allow screen/.test(content.title ?? ''));
  const turnSwitch = async () => {
    await press('Settings');
    await fireEvent.press(screen.getByRole('switch', { name: 'Accept connections automatically' }));
    await press(/^Back/);
  };
  const endCapture = async () => {
    await act(async () => capture.tracks.at(-1)?.end());
    await settle();
  };

  test('calls its user once, and again when somebody waits; a tap is all that it takes', async () => {
    await startSharing();
    await press(/^Back/);
    await turnSwitch();
    const answer = holdScreenConsent();
    await setAppState('background');
    await endCapture();
    const [call] = calls();
    expect(calls()).toHaveLength(1);
    // What came while the phone was locked has still to be read.
    await setAppState('active');
    expect([capture.isAskingForScreen, shows(reachable)]).toEqual([false, false]);
    await setAppState('background');
    expect(calls()).toEqual([call]);

    await setAppState('active');
    if (call) await act(async () => tapNotice(call[1]));
    await settle();
    expect([capture.isAskingForScreen, calls()]).toEqual([true, []]);
    await answer(true);
    expect(shows(reachable)).toBe(true);

    await setAppState('background');
    await endCapture();
    const [unheard] = calls();
    await viewerAsks('ada');
    expect(calls()).toHaveLength(1);
    expect(calls()).not.toEqual([unheard]);
    await setAppState('active');
    await answer(true);
    expect([(await viewerConnects()).sees(), calls()]).toEqual(['screen', []]);
  });

  test('says so for as long as the switch is on, and has a button to put that right', async () => {
    await startSharing();
    await endCapture();
    await press(/^Back/);
    const isReachable = [shows(reachable)];
    for (let turn = 0; turn < 3; turn += 1) {
      await turnSwitch();
      isReachable.push(shows(reachable));
    }
    expect(isReachable).toEqual([true, false, true, false]);
    await press('Open sharing for this phone');
    await press('Start sharing');
    expect(shows('Online, waiting for a connection')).toBe(true);
    await viewerAsks('ada');
    expect((await viewerConnects()).sees()).toBe('screen');
  });
});

test('a station inherits no switch, and its own lets in its owner alone', async () => {
  const before = { autoAccept: true, autoAcceptOwner: 'account:robin' };
  keyStore.set('zqr_app_settings_v1', JSON.stringify(before));
  const service = await startApp();
  service.on('POST /machines/host/register', { status: 200, body: { clientStation: true } });
  service.on('POST /sessions/consent', { status: 204 });
  const token = jwt({ sub: 'owner', exp: Date.now() / 1000 + 3600 });
  await act(() => saveStation({ machineId: 'm', clientId: '123456789' }, token, 'secret'));
  await settle();
  await pressStart();
  await serverAnswers();
  await viewerAsks('owner');
  expect([peers.length, shows('Request from: owner@example.org')]).toEqual([0, true]);
  await press('Decline');

  await press('Settings');
  await fireEvent.press(screen.getByRole('switch', { name: 'Accept connections automatically' }));
  await viewerAsks('owner');
  await viewerAsks('ada');
  expect([peers.length, shows('Request from: ada@example.org')]).toEqual([1, true]);
});
