// Who comes in unasked, through the whole app.
import { act, fireEvent, screen } from '@testing-library/react-native';
import { triggerSessionRevoked } from '#/api/apiClient';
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
import { press, settle, signIn } from '../../tests/unit/wholeApp';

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
