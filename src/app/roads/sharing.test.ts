// The phone as a host, through the whole app as Android loads it.
import { act, fireEvent, screen } from '@testing-library/react-native';
import { holdClock } from '../../../tests/unit/holdClock';
import { phone } from '../../../tests/unit/native/nativeDevice';
import { answerNotice, notices } from '../../../tests/unit/native/nativeNotifications';
import { peers } from '../../../tests/unit/native/nativeWebRtc';
import {
  accept,
  letIn,
  NOTHING,
  serverSays,
  setAppState,
  shows,
  startSharing,
  viewerAsks,
  viewerConnects,
  whatLives,
} from '../../../tests/unit/sharedPhone';
import { lastSocket, press, settle } from '../../../tests/unit/wholeApp';

holdClock();

const shade = () => [...notices.shown.values()].map(({ content }) => content.title);

test('from Start to a viewer who sees, chats and shares the clipboard, and to Stop', async () => {
  const service = await startSharing();
  expect(shows('Online, waiting for a connection')).toBe(true);
  expect(shows(/remote control isn't available in this version/)).toBe(true);
  expect(shows('Turn on control')).toBe(false);
  expect(phone.window?.staysLit).toBe(true);
  expect(service.last('POST /machines/register').body).toMatchObject({
    name: "Robin's phone",
    agentCaps: expect.arrayContaining(['host.screen']),
  });

  await viewerAsks('ada');
  expect([shows('Request from: ada@example.org'), peers.length]).toEqual([true, 0]);
  await accept();
  const ada = await viewerConnects();
  expect(ada.sees()).toBe('screen');
  expect(ada.heard('control_state')).toEqual([
    { type: 'control_state', available: false, isForGood: true },
  ]);
  expect(['Screen shared', 'ada@example.org'].map(shows)).toEqual([true, true]);
  expect(shade()).toEqual(['ada@example.org connected to this phone']);

  await ada.say({ type: 'chat', text: 'Can you hear me?' });
  expect(shows('Can you hear me?')).toBe(true);
  await settle(5000);
  expect(shows('Can you hear me?')).toBe(false);
  await press('Chat (1)');
  expect(shows('Can you hear me?')).toBe(true);
  await fireEvent.changeText(screen.getByLabelText('Write a message…'), ' Yes ');
  await press('Send');
  expect(ada.heard('chat')).toEqual([{ type: 'chat', text: 'Yes' }]);
  await press('Close');

  await ada.say({ type: 'clipboard', text: 'from Ada' });
  expect(phone.clipboard).toBe('from Ada');
  expect(shows('Clipboard received from computer')).toBe(true);
  phone.clipboard = 'from the phone';
  await press('Send clipboard to computer');
  expect(ada.heard('clipboard')).toEqual([{ type: 'clipboard', text: 'from the phone' }]);

  phone.clipboard = 'x'.repeat(300_000);
  await press('Send clipboard to computer');
  expect([ada.heard('clipboard'), shows('The text is too long to send')]).toEqual([[], true]);
  await press('OK');

  await press('Stop sharing');
  expect([ada.sees(), ada.heard('host:sharing-stopped').length]).toEqual([undefined, 1]);
  await settle(300);
  expect([whatLives(), shade(), shows('Ready')]).toEqual([NOTHING, [], true]);
  expect(phone.window?.staysLit).toBe(false);
});

test('the camera takes the place of the screen and is flipped; no flashlight is offered', async () => {
  await startSharing();
  const ada = await letIn('ada');
  await press('Switch to camera');
  await press('Switch to camera');
  await press('Flip camera');
  await settle(1000);
  expect([ada.sees(), whatLives().tracks, shows('Camera shared')]).toEqual(['camera', 1, true]);
  expect(ada.peer.line('video')?.track?.settings).toMatchObject({ facingMode: 'user' });
  expect(shows(/flashlight/)).toBe(false);
  await press('Stop sharing');
  await settle(300);
  expect(whatLives()).toEqual(NOTHING);
});

test('from the background, a request and a message reach the user as notifications', async () => {
  await startSharing();
  const ada = await letIn('ada');
  notices.shown.clear();
  await setAppState('background');

  await ada.say({ type: 'chat', text: 'Open the settings, please.' });
  const [id = ''] = notices.shown.keys();
  expect(notices.shown.get(id)?.content.body).toBe('Open the settings, please.');
  await act(async () => answerNotice(id, 'Done'));
  await settle();
  expect([ada.heard('chat'), shade()]).toEqual([[{ type: 'chat', text: 'Done' }], []]);
  // An answer is no tap, which would lead to the device list.
  expect(shows('Screen shared')).toBe(true);

  // It would end the app if the notice held all of it.
  await ada.say({ type: 'chat', text: 'Hello? '.repeat(30_000) });
  // Android shows only so many notices of an app.
  for (let count = 0; count < 8; count++) await ada.say({ type: 'chat', text: 'Hello?' });
  await viewerAsks('bob');
  expect(shade()).toEqual([...Array(5).fill('ada@example.org'), 'Connection request']);
  await serverSays('session:terminated');
  expect(shade()).not.toContain('Connection request');
  expect(shows(/Request from/)).toBe(false);
});

test('however much a viewer writes, a phone can draw the chat', async () => {
  await startSharing();
  const ada = await letIn('ada');
  for (const number of [1, 2, 3, 4]) {
    await ada.say({ type: 'chat', text: number + 'x'.repeat(150_000) });
  }
  await ada.say({ type: 'chat', text: 'Hello?' });
  await settle(5000);
  await press('Chat (5)');
  expect([screen.getAllByText(/^\dx/).length, shows('Hello?')]).toEqual([2, true]);
});

test("the relay's credentials are renewed while all timers stand still", async () => {
  const service = await startSharing();
  const fetches = () => service.calls.filter((call) => call === 'POST /turn/config').length;
  const before = fetches();
  await setAppState('background');
  jest.setSystemTime(Date.now() + 20 * 60_000);
  await act(async () => lastSocket().arrive('manager ping'));
  await settle(0);
  expect(fetches()).toBe(before + 1);
});

test('a session revoked in the background ends the sharing while all timers stand still', async () => {
  await startSharing();
  const ada = await letIn('ada');
  await setAppState('background');
  await act(async () => lastSocket().arrive('session:revoked'));
  await settle(0);
  expect([whatLives(), ada.heard('host:sharing-stopped').length]).toEqual([NOTHING, 1]);
});
