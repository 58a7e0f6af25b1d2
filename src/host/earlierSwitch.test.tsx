// The auto-accept switch of a phone that has just been updated: nobody may be there to turn it on again.
import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { AuthProvider, useAuth } from '#/auth/AuthProvider';
import { SettingsProvider } from '#/settings/SettingsProvider';
import { clearStation, saveStation } from '#/station/stationStore';
import { FakeService, jwt } from '../../tests/unit/FakeService';
import { holdClock } from '../../tests/unit/holdClock';
import { keyStore } from '../../tests/unit/native/nativeDevice';
import { useAutoAccept, useEarlierSwitch } from './useAutoAccept';

holdClock();

const settle = (ms = 100) => act(() => jest.advanceTimersByTimeAsync(ms));
const session = (sub: string) => ({
  status: 200,
  body: { accessToken: jwt({ sub, exp: Date.now() / 1000 + 36_000 }), refreshToken: 'r' },
});

function Providers({ children }: { children: ReactNode }) {
  return (
    <SettingsProvider>
      <AuthProvider>{children}</AuthProvider>
    </SettingsProvider>
  );
}

async function startPhone() {
  const use = () => {
    useEarlierSwitch();
    return { isOn: useAutoAccept()[0], login: useAuth().login };
  };
  const { result, unmount } = await renderHook(use, { wrapper: Providers });
  await settle();
  return { now: () => result.current, stop: unmount };
}

test.each([
  ['the account whose session is restored', true],
  ['that account, once there is a line', true],
  ['the station', true],
  ['nobody who signs in, nor at their next start', false],
])('it stays on for %s', async (who, isOn) => {
  keyStore.set('zqr_app_settings_v1', JSON.stringify({ autoAccept: true }));
  const service = new FakeService();
  const hasNoLine = who.includes('line');
  service.on('POST /auth/refresh', hasNoLine ? 'unreachable' : session('robin'));
  service.on('POST /auth/login', session('robin'));
  if (who.includes('account')) keyStore.set('zqr_refresh_token', 'r');
  if (who.includes('station')) await saveStation({ machineId: 'm', clientId: '1' }, 't', 's');

  const phone = await startPhone();
  if (hasNoLine) {
    expect(phone.now().isOn).toBe(false);
    service.on('POST /auth/refresh', session('robin'));
    await settle(15_000);
  }
  if (who.includes('signs in')) {
    await act(() => phone.now().login('robin@example.org', 'secret'));
    await settle();
    expect(phone.now().isOn).toBe(false);
  }
  await phone.stop();
  const again = await startPhone();
  expect(again.now().isOn).toBe(isOn);
  await again.stop();
  await act(clearStation);
  await settle();
});
