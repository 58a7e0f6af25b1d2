// The host screen's set-up, on a phone that has the app's own native modules.
import { act, fireEvent, screen } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';
import { holdClock } from '../../../tests/unit/holdClock';
import { viewerOffer } from '../../../tests/unit/native/NativePeer';
import { keyStore } from '../../../tests/unit/native/nativeDevice';
import { notices } from '../../../tests/unit/native/nativeNotifications';
import { asked, ownModules } from '../../../tests/unit/ownModules';
import { phoneDisk } from '../../../tests/unit/phoneDisk';
import {
  letIn,
  openHostScreen,
  setAppState,
  shows,
  startSharing,
} from '../../../tests/unit/sharedPhone';
import { connectToOffice, lastSocket, press, settle } from '../../../tests/unit/wholeApp';
import { truncateBannerText } from '../ground/bannerText';

holdClock();

test("nobody is sent to Android's settings without having accepted the disclosure", async () => {
  const record = () => keyStore.get('zqr_a11y_disclosure_consent');
  ownModules.answers.isServiceEnabled = false;
  await openHostScreen();
  await press('Turn on control');
  expect(shows(/If you accept.*“Tresolva — Remote control”/)).toBe(true);
  await press('Decline');
  expect(shows('Control not authorized')).toBe(true);
  expect([asked('openAccessibilitySettings'), record()]).toEqual([[], undefined]);

  await press('Turn on control');
  await press(/^I accept/);
  expect(asked('openAccessibilitySettings')).toHaveLength(1);
  expect(JSON.parse(record() ?? '')).toEqual({
    accepted: true,
    at: expect.stringMatching(/^\d{4}-.*Z$/),
    textVersion: 'a11y-disclosure-1',
  });
  await setAppState('background');
  ownModules.answers.isServiceEnabled = true;
  await setAppState('active');
  expect(shows('Remote control is on')).toBe(true);
});

test('the keyboard card follows the phone, and the automatic keyboard its switch', async () => {
  Object.assign(ownModules.answers, {
    isImeEnabled: false,
    isImeSelected: false,
    rememberAndSwitchToZqrIme: false,
  });
  await startSharing();
  expect(['Turn on the keyboard', 'Automatic keyboard'].map(shows)).toEqual([true, false]);
  ownModules.answers.isImeEnabled = true;
  await settle(1200);
  await letIn('ada');
  expect(['Select the keyboard', /Automatic selection isn't/].map(shows)).toEqual([true, true]);

  const turn = () => fireEvent.press(screen.getByRole('switch', { name: 'Automatic keyboard' }));
  await turn();
  Object.assign(ownModules.answers, { isImeSelected: true, rememberAndSwitchToZqrIme: true });
  asked();
  await turn();
  await settle(1200);
  expect([asked('rememberAndSwitchToZqrIme').length, shows('Keyboard ready')]).toEqual([1, true]);
  await turn();
  expect(asked('restorePreviousIme')).toHaveLength(1);
});

test.each([
  [true, 'Remote control'],
  [false, undefined],
])('with the service able to act: %s, the notice of a viewer says %s', async (isAble, says) => {
  ownModules.answers.isServiceConnected = isAble;
  await startSharing();
  await letIn('ada');
  expect([...notices.shown.values()].map(({ content }) => content.body)).toEqual([says]);
});

test('the chat is read in the app where Android shows none over other apps, also after "Allow"', async () => {
  Object.assign(ownModules.answers, {
    needsOverlayPermission: true,
    notify: false,
    openComposer: false,
  });
  await startSharing();
  await press('Allow');
  const ada = await letIn('ada');
  await ada.say({ type: 'chat', text: 'Open the settings, please.' });
  await settle(5000);
  asked();
  await press('Chat (1)');
  const isAskedAgain = asked('requestOverlayPermission').length > 0;
  expect([shows('Open the settings, please.'), isAskedAgain]).toEqual([true, false]);
});

test('the shared folder is chosen, kept when the picker is cancelled, and given up', async () => {
  await openHostScreen();
  phoneDisk.folderToPick = 'DCIM';
  await press('Choose a folder');
  await press('OK');
  phoneDisk.folderToPick = null;
  await press('Change folder');
  expect(['Shared folder: DCIM', 'OK'].map(shows)).toEqual([true, false]);
  await press('Stop sharing this folder');
  expect([/^No shared folder/, 'Stop sharing this folder'].map(shows)).toEqual([true, false]);
});

test('while sharing, the back button sends the app to the background', async () => {
  const back = () => act(async () => DeviceEventEmitter.emit('hardwareBackPress'));
  await startSharing();
  await back();
  expect([asked('moveTaskToBack').length, shows('Stop sharing')]).toEqual([1, true]);
  await press('Back');
  await settle(1000);
  await back();
  expect([asked('moveTaskToBack').length, shows('My devices')]).toEqual([1, true]);
  await press('Open sharing for this phone');
  await back();
  expect([asked('moveTaskToBack').length, shows('Stop sharing')]).toEqual([1, true]);
  await press('Stop sharing');
  await back();
  await settle();
  expect([asked('moveTaskToBack').length, shows('My devices')]).toEqual([0, true]);
});

test('an attached keyboard answers who asks to come in, and not the machine of a session', async () => {
  ownModules.answers.getInputState = { hasKeyboard: true, hasMouse: false };
  await startSharing();
  const server = lastSocket();
  await press(/^Back/);
  await connectToOffice();
  await press('Got it');
  expect(asked('setKeyboardCapture').at(-1)).toBe('setKeyboardCapture true');
  const request = { viewerId: 'v-eve', hostId: 'eve', sdp: viewerOffer() };
  await act(async () => server.arrive('connection:request', request));
  await settle();
  expect(asked('setKeyboardCapture')).toEqual(['setKeyboardCapture false']);
  await press('Decline');
  expect(asked('setKeyboardCapture')).toEqual(['setKeyboardCapture true']);
});

test.each([
  ['  short  ', 'short'],
  ['0123456789', '0123456789'],
  ['01234567  x', '01234567…'],
  ['01234567😀x', '01234567…'],
])('a banner of ten characters shows "%s" as "%s"', (text, shown) => {
  expect(truncateBannerText(text, 10)).toBe(shown);
});
