import { act, screen } from '@testing-library/react-native';
import { holdClock } from '../../../tests/unit/holdClock';
import { openSession, press } from '../../../tests/unit/openSession';

jest.mock('#/platform/device/appState', () => jest.requireActual('../../../tests/unit/appState'));
jest.mock('#/platform/sound/microphonePermission', () => ({ askForMicrophone: async () => true }));

holdClock();

test('whoever talks learns that a tunnel has cut the microphone off', async () => {
  const session = await openSession();
  await session.letIn({ type: 'host_info', platform: 'windows' });
  const banners = () =>
    ['Mic live on the PC', 'Mic is off'].filter((text) => screen.queryByText(text) !== null);
  await press('More');
  await press('Mic');
  await session.wait();
  expect(banners()).toEqual(['Mic live on the PC']);

  await act(() => session.peer().become('disconnected'));
  await session.wait(4000);
  await act(() => session.peer().become('connected'));
  await session.wait(9000);
  expect(banners()).toEqual(['Mic is off']);
  await session.wait(1000);
  expect(banners()).toEqual([]);
});
