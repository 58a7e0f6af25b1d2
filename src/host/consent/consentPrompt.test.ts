// The prompt, before the eyes of somebody whom a stranger hurries.
import { fireEvent, screen, within } from '@testing-library/react-native';
import { holdClock } from '../../../tests/unit/holdClock';
import { peers } from '../../../tests/unit/native/nativeWebRtc';
import {
  accept,
  letIn,
  NOTHING,
  setAppState,
  shows,
  startSharing,
  viewerAsks,
  whatLives,
} from '../../../tests/unit/sharedPhone';
import { press, settle } from '../../../tests/unit/wholeApp';

holdClock();

test('a prompt takes no yes that was meant for what showed before it', async () => {
  await startSharing();
  await viewerAsks('ada');
  await viewerAsks('eve');
  await settle(800);
  await press('Accept');
  expect(peers.length).toBe(0);
  await settle(200);
  await press('Accept');
  await press('Accept');
  expect([peers.length, shows('Request from: eve@example.org')]).toEqual([1, true]);

  await setAppState('background');
  await settle(5000);
  await setAppState('active');
  await press('Accept');
  expect(peers.length).toBe(1);
  await accept();
  expect(peers.length).toBe(2);
});

test('however fast somebody asks again, Stop can be reached', async () => {
  await startSharing();
  await letIn('ada');
  await viewerAsks('eve');
  await press('Decline');
  await viewerAsks('eve');
  const prompt = within(screen.getByLabelText('Connection request'));
  await fireEvent.press(prompt.getByRole('button', { name: 'Stop sharing' }));
  await settle(300);
  expect([whatLives(), shows(/Request from/)]).toEqual([NOTHING, false]);
});
