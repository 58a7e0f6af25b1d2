// The rest of the app while the phone is shared, through the whole app as Android loads it.
import { act, fireEvent, screen } from '@testing-library/react-native';
import { triggerSessionRevoked } from '#/api/apiClient';
import { setAppLanguage, translate } from '#/i18n/i18n';
import * as layoutDirection from '#/platform/window/layoutDirection';
import { holdClock } from '../../../tests/unit/holdClock';
import { viewerOffer } from '../../../tests/unit/native/NativePeer';
import { answerNotice, notices, tapNotice } from '../../../tests/unit/native/nativeNotifications';
import {
  letIn,
  NOTHING,
  serverAnswers,
  serverSays,
  setAppState,
  shows,
  startSharing,
  viewerConnects,
  whatLives,
} from '../../../tests/unit/sharedPhone';
import { connectToOffice, lastSocket, press, settle, signIn } from '../../../tests/unit/wholeApp';

jest.mock('#/platform/capture/QrCamera', () => jest.requireActual('../../../tests/unit/qrCamera'));

const speakEnglish = () => act(async () => void (await setAppLanguage('en')));

afterEach(speakEnglish);
holdClock();

const tapNotices = async () => {
  await act(async () => notices.shown.forEach(tapNotice));
  await settle();
};

async function chooseArabic() {
  await press(/^Back/);
  await press('Settings');
  await press(/^Interface language/);
  await fireEvent.press(screen.getByTestId('lang-ar'));
  await settle();
}

test('a tap on the notice of a message opens the conversation', async () => {
  await startSharing();
  const ada = await letIn('ada');
  notices.shown.clear();
  await setAppState('background');
  await ada.say({ type: 'chat', text: 'Open the settings, please.' });
  await settle(60_000);
  await setAppState('active');
  await tapNotices();
  expect(shows('Open the settings, please.')).toBe(true);
});

test('a message that was answered in the shade or read in the app is new in neither', async () => {
  await startSharing();
  const ada = await letIn('ada');
  notices.shown.clear();
  await setAppState('background');
  await ada.say({ type: 'chat', text: 'May I restart it?' });
  await ada.say({ type: 'chat', text: 'It takes a minute.' });
  const [asked = ''] = notices.shown.keys();
  await act(async () => answerNotice(asked, 'Yes'));
  await settle();
  await setAppState('active');
  await press('Chat (1)');
  expect(notices.shown.size).toBe(0);

  await setAppState('background');
  await ada.say({ type: 'chat', text: 'Done.' });
  expect(notices.shown.size).toBe(1);
  await setAppState('active');
  expect(notices.shown.size).toBe(0);
});

test('an answer from the shade that finds nobody in is not said to be sent', async () => {
  await startSharing();
  const ada = await letIn('ada');
  notices.shown.clear();
  await setAppState('background');
  await ada.say({ type: 'chat', text: 'May I restart it?' });
  const [asked = ''] = notices.shown.keys();
  await ada.leave();
  await act(async () => answerNotice(asked, 'Please wait.'));
  await settle();
  const unsent = { title: 'Not sent', body: 'Please wait.' };
  expect([...notices.shown.values()].map(({ content }) => content)).toContainEqual(
    expect.objectContaining(unsent),
  );
  expect(notices.shown.has(asked)).toBe(false);
  await setAppState('active');
  await tapNotices();
  expect(Object.values(unsent).map(shows)).toEqual([true, true]);
});

test('a message that is unread at Stop can still be read, but by nobody who signs in next', async () => {
  await startSharing();
  const ada = await letIn('ada');
  await ada.say({ type: 'chat', text: 'Your case is 12.' });
  await press('Stop sharing');
  await settle(300);
  await press('Chat (1)');
  expect(['Your case is 12.', 'Session ended'].map(shows)).toEqual([true, true]);
  await act(async () => triggerSessionRevoked());
  await settle();
  expect(shows('Your case is 12.')).toBe(false);
  await signIn();
  await press('Open sharing for this phone');
  expect(['Start sharing', 'Chat'].map(shows)).toEqual([true, false]);
});

test.each(['active', 'background'] as const)(
  'when Android ends the app, %s, the viewers are told',
  async (state) => {
    await startSharing();
    const ada = await letIn('ada');
    await setAppState(state);
    await screen.unmount();
    await settle(300);
    expect([whatLives(), ada.heard('host:sharing-stopped').length]).toEqual([NOTHING, 1]);
    await setAppState('active');
  },
);

test('the shared camera is opened again when the QR scanner has had it', async () => {
  await startSharing();
  const ada = await letIn('ada');
  await settle(3000);
  await press('Switch to camera');
  await press('Switch to camera');
  const before = ada.peer.line('video')?.track;
  await press(/^Back/);
  await press('Scan a QR code');
  await press('Cancel');
  expect([ada.sees(), before?.isReleased, whatLives().tracks]).toEqual(['camera', true, 1]);
});

test('the device list says that the phone can be reached only while it can', async () => {
  await startSharing();
  await press(/^Back/);
  const reachable = 'This phone can be reached from a computer';
  expect(shows(reachable)).toBe(true);
  await serverSays('disconnect', 'transport close');
  expect([reachable, /^Nobody can connect until/].map(shows)).toEqual([false, true]);
  await serverAnswers();
  expect(shows(reachable)).toBe(true);
});

test('whoever comes in unasked is told of on any screen, and can be put out', async () => {
  notices.allowed = false;
  await startSharing();
  const server = lastSocket();
  await press(/^Back/);
  await press('Settings');
  await fireEvent.press(screen.getByRole('switch', { name: 'Accept connections automatically' }));
  await press(/^Back/);
  await connectToOffice();
  const watched = "A computer is watching this phone's screen live.";
  expect(shows(watched)).toBe(false);
  const request = { viewerId: 'v-eve', hostId: 'eve', requesterEmail: 'eve@example.org' };
  await act(async () => server.arrive('connection:request', { ...request, sdp: viewerOffer() }));
  await settle();
  const eve = await viewerConnects();
  expect([watched, 'Stop sharing'].map(shows)).toEqual([true, true]);
  expect(eve.sees()).toBe('screen');

  await press('Quit');
  expect([shows(watched), shows('Settings')]).toEqual([true, false]);
  await press('Settings');
  await press('Open sharing for this phone');
  expect(shows('eve@example.org')).toBe(true);
  await press(/^Back/);
  await press('Contacts');
  expect(shows(watched)).toBe(true);
  await press('Open sharing for this phone');
  await press('Stop sharing');
  await settle(300);
  expect(whatLives()).toEqual(NOTHING);
});

// The WebRTC library's native half outlives a reload, with whatever it captures and sends.
test('a restart for a new writing direction ends the sharing first', async () => {
  const atReload: object[] = [];
  jest
    .spyOn(layoutDirection, 'reloadApp')
    .mockImplementation(async () => void atReload.push(whatLives()));
  await startSharing();
  const ada = await letIn('ada');
  await chooseArabic();
  await press(translate('settings.restartNow'));
  await settle(300);
  expect([atReload, ada.heard('host:sharing-stopped').length]).toEqual([[NOTHING], 1]);
});

test('that restart is not offered while a session shows', async () => {
  await startSharing();
  await chooseArabic();
  await speakEnglish();
  await press(/^Back/);
  await connectToOffice();
  expect(shows('Restart now')).toBe(false);
  await press('Quit');
  expect(shows('Restart now')).toBe(true);
});
