// Who comes in unasked, through the whole app.
import { act, fireEvent, screen } from '@testing-library/react-native';
import { triggerSessionRevoked } from '#/api/apiClient';
import { saveStation } from '#/station/stationStore';
import { jwt } from '../../tests/unit/FakeService';
import { holdClock } from '../../tests/unit/holdClock';
import { keyStore } from '../../tests/unit/native/nativeDevice';
import { peers } from '../../tests/unit/native/nativeWebRtc';
import {
  pressStart,
  serverAnswers,
  shows,
  startSharing,
  viewerAsks,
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
