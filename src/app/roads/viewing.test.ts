// A viewer's session with a remote device, through the whole app as Android loads it.
import { act, fireEvent, screen } from '@testing-library/react-native';
import { PixelRatio, StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { triggerSessionRevoked } from '#/api/apiClient';
import { translate } from '#/i18n/i18n';
import { jwt, ok } from '../../../tests/unit/FakeService';
import {
  layOut,
  putFinger,
  roomBelowPicture,
  showKeyboard,
  spreadFingers,
} from '../../../tests/unit/hands';
import { holdClock } from '../../../tests/unit/holdClock';
import { capture } from '../../../tests/unit/native/nativeCapture';
import { phone } from '../../../tests/unit/native/nativeDevice';
import { drawn, jpegOf, undisposed } from '../../../tests/unit/native/nativeSkia';
import { setAppState } from '../../../tests/unit/sharedPhone';
import {
  connectToOffice,
  lastSocket,
  press,
  reconnectOffice,
  settle,
  signIn,
  sockets,
  startApp,
} from '../../../tests/unit/wholeApp';

const NAVIGATION_BAR = 48;

holdClock();
jest
  .mocked(useSafeAreaInsets)
  .mockReturnValue({ top: 24, bottom: NAVIGATION_BAR, left: 0, right: 0 });

async function openOffice(options?: { sendsVideo: boolean }) {
  await startApp();
  await signIn();
  return connectToOffice(options);
}

const isWaiting = () => screen.queryByTestId('waiting for the picture') !== null;
const hiddenField = () => screen.queryByDisplayValue(/^\u00a0/, { normalizer: (text) => text });

test('after a break the first tap waits for a token that holds', async () => {
  const RENEW = 'POST /auth/refresh';
  const service = await startApp();
  await signIn();
  service.hold(RENEW);
  jest.setSystemTime(Date.now() + 2 * 3_600_000);
  await press(/^Office/);
  const token = jwt({ sub: 'robin', exp: Date.now() / 1000 + 900 });
  service.last(RENEW).answer(ok({ accessToken: token, refreshToken: 'r' }));
  await settle();
  expect(service.last('POST /turn/config').bearer).toBe(token);
  expect(await new Promise((resolve) => lastSocket().auth(resolve))).toEqual({ token });
});

test('a service that is silent after a break holds no session up', async () => {
  const service = await startApp();
  await signIn();
  service.hold('POST /auth/refresh');
  jest.setSystemTime(Date.now() + 2 * 3_600_000);
  const lines = sockets.length;
  await press(/^Office/);
  await settle(8000);
  expect(sockets).toHaveLength(lines + 1);
});

test('a token that a dead line keeps from being renewed is no session that has expired', async () => {
  const service = await startApp();
  await signIn();
  service.on('POST /auth/refresh', 'unreachable');
  jest.setSystemTime(Date.now() + 2 * 3_600_000);
  await press(/^Office/);
  const socket = lastSocket();
  socket.active = false;
  for (let attempt = 0; attempt < 2; attempt += 1) {
    await new Promise((resolve) => socket.auth(resolve));
    await act(() => socket.arrive('connect_error', new Error('Unauthorized')));
    await settle();
  }
  expect(screen.getByText(translate('errors.network'))).toBeOnTheScreen();
});

test('a second factor that is asked for meanwhile waits until the session is over', async () => {
  const service = await startApp();
  await signIn();
  service.on('GET /auth/me', { status: 403, body: { code: 'SECOND_FACTOR_REQUIRED' } });
  const isAsked = () => screen.queryByText(translate('secondFactor.requiredTitle')) !== null;
  await connectToOffice();
  expect(isAsked()).toBe(false);
  await press('Quit');
  expect(isAsked()).toBe(true);
});

test('a frame that the canvas can’t read goes to the image view, until the canvas has a picture', async () => {
  const office = await openOffice();
  const fallback = () => screen.queryByTestId('picture without the canvas');
  const foreign = new Uint8Array([1, 2, 3, 4]);

  await office.sendFrame(1600, 900, foreign);
  expect(fallback()).toHaveProp('source', { uri: 'data:image/jpeg;base64,AQIDBA==' });
  await fireEvent(screen.getByTestId('picture without the canvas'), 'load');
  expect(isWaiting()).toBe(false);

  await office.sendFrame(1600, 900);
  await office.sendFrame(1600, 900, foreign);
  expect([drawn(), fallback()]).toMatchObject([[{ image: jpegOf(1600, 900) }], null]);
});

test('a frame of more pixels than a phone can hold is passed over, and the next one shows', async () => {
  const office = await openOffice();
  const huge = jpegOf(65_000, 65_000);
  // The image view would decode it, however large it is.
  const bitmap = new Uint8Array(Buffer.from('BM of any size'));
  for (const frame of [huge, bitmap]) {
    await office.sendFrame(1600, 900, frame);
    expect(screen.queryByTestId('picture without the canvas')).toBeNull();
  }
  await office.sendFrame(1600, 900);
  await office.sendFrame(1600, 900, huge);
  expect(drawn()).toMatchObject([{ image: jpegOf(1600, 900) }]);
  expect(undisposed.size).toBe(1);
});

test('from the sign-in to a frame, a drag, a typed word and Quit', async () => {
  const office = await openOffice();

  await office.sendFrame(1600, 900, new Uint8Array([1, 2, 3]));
  expect([drawn(), isWaiting()]).toEqual([[], true]);
  await office.sendFrame(1600, 900);
  await office.sendFrame(1600, 900);
  const at = { x: 0, y: 287.5, width: 400, height: 225 };
  expect([drawn(), isWaiting()]).toEqual([[{ image: jpegOf(1600, 900), at }], false]);

  // The finger ends over the bottom bar, from whose corner Android then measures it.
  const finger = await putFinger({ x: 200, y: 700 });
  await finger.moveTo({ x: 200, y: 710 });
  await finger.moveTo({ x: 225, y: 760 }, { x: 220, y: 750 });
  await finger.lift();
  await settle();
  expect(office.heard('hid')).toEqual([{ type: 'hid', kind: 'mouse_move', x: 900, y: 650 }]);

  await press('Keyboard');
  for (const letter of 'hi') {
    const field = hiddenField();
    if (field) await fireEvent.changeText(field, field.props.value + letter);
    await settle(200);
  }
  expect(office.heard('hid')).toEqual(
    [...'hi'].map((key) => ({ type: 'hid', kind: 'key_down', key })),
  );
  // What a keyboard makes of the next letters must not reach back to where the caret was.
  expect(hiddenField()?.props.value).toBe('\u00a0hi');
  await (await putFinger({ x: 200, y: 400 })).lift();
  await settle(1000);
  expect(hiddenField()?.props.value).toBe('\u00a0');

  expect(phone.window?.staysLit).toBe(true);
  await press('Quit');
  expect(screen.getByRole('button', { name: /^Office/ })).toBeOnTheScreen();
  expect(phone.window?.staysLit).toBe(false);
  expect(office.socket.count('session:end')).toBe(1);
  expect(office.peer.isDisposed).toBe(true);
  expect(undisposed.size).toBe(0);
});

test('the screen goes dark once a session is over, and stays lit in one after the window was made anew', async () => {
  const office = await openOffice();
  expect(phone.window?.staysLit).toBe(true);
  await office.say({ type: 'session_ended_by_host' });
  expect(phone.window?.staysLit).toBe(false);
  await press('Quit');

  await connectToOffice();
  phone.window = null;
  await screen.unmount();
  phone.window = { staysLit: false };
  await startApp();
  await connectToOffice();
  expect(phone.window.staysLit).toBe(true);
});

test('the phone’s buttons keep to the dark app in a window made anew, and after a look at another app', async () => {
  await startApp();
  expect(phone.window?.buttons).toBe('light');
  await screen.unmount();
  phone.window = { staysLit: false };
  await startApp();
  expect(phone.window.buttons).toBe('light');

  // React Native gives an open sheet the phone's own look again.
  await setAppState('background');
  phone.window.buttons = 'dark';
  await setAppState('active');
  expect(phone.window.buttons).toBe('light');
});

test('a text that is too long for the computer is not called sent, and costs no session', async () => {
  await startApp();
  await signIn();
  const office = await connectToOffice({ longestMessage: null });
  await office.sendFrame(1600, 900);
  await press('More');
  const paste = async (text: string) => {
    phone.clipboard = text;
    await press('Paste');
    return office.heard('clipboard').length;
  };
  expect(await paste('x'.repeat(70_000))).toBe(0);
  expect(screen.getByText('The text is too long to send')).toBeOnTheScreen();
  expect(await paste('x'.repeat(60_000))).toBe(1);
});

/** The library's own views of a live picture, and the room that each has. */
const videos = () => screen.container.queryAll(({ type }) => type === 'RTCVideoView');

/** An image of this size reaches such a view, which tells of the first one, and of each new size. */
const showImage = (width: number, height: number) =>
  act(() => videos().at(-1)?.props.onDimensionsChange({ nativeEvent: { width, height } }));

test('a picture that comes as a media track shows and is tapped, and frames may take its place', async () => {
  const office = await openOffice({ sendsVideo: true });
  const streams = () => videos().map(({ props }) => props.streamURL);
  expect([streams(), isWaiting()]).toEqual([[office.peer.farStreamTag], true]);

  await office.say({ type: 'screen_info', width: 1080, height: 2400 });
  await showImage(540, 1200);
  expect(isWaiting()).toBe(false);
  await (await putFinger({ x: 100, y: 300 })).lift();
  await settle(1000);
  expect(office.heard('hid')).toMatchObject([
    { kind: 'mouse_move', x: 540, y: 1200 },
    { kind: 'mouse_down', button: 'Left' },
    { kind: 'mouse_up', button: 'Left' },
  ]);

  const again = await reconnectOffice();
  await again.sendFrame(1600, 900);
  expect([streams(), drawn().length, office.peer.isDisposed]).toEqual([[], 1, true]);
});

test('a phone’s picture keeps its pixels to magnify, and is waited for after a look at another app', async () => {
  const office = await openOffice({ sendsVideo: true });
  await layOut({ width: 400, height: 800 });
  await office.say({ type: 'screen_info', width: 1080, height: 2400 });
  await showImage(1080, 2400);
  const [laidOut] = videos().map(({ parent }) => StyleSheet.flatten(parent?.props.style));
  const pixels = Number(laidOut?.width) * PixelRatio.get();
  expect([Math.round(pixels), laidOut?.transform]).toEqual([
    1080,
    [
      { translateX: 20 },
      { translateY: 0 },
      { scale: expect.closeTo((360 * PixelRatio.get()) / 1080) },
    ],
  ]);

  await setAppState('background');
  await setAppState('active');
  expect(screen.getByText(translate('session.awaitingPicture'))).toBeOnTheScreen();
  expect(screen.queryByTestId('pointer')).toBeNull();
  await showImage(1080, 2400);
  expect([isWaiting(), videos().length]).toEqual([false, 1]);
});

/** How much higher than wide the picture is laid out. */
const shape = () => {
  const { width, height } = StyleSheet.flatten(videos()[0]?.parent?.props.style);
  return Number((height / width).toFixed(2));
};

test('a phone’s camera has its own shape and takes no touch; then the screen is back', async () => {
  const office = await openOffice({ sendsVideo: true });
  await layOut({ width: 400, height: 800 });
  const tap = async () => {
    await (await putFinger({ x: 100, y: 300 })).lift();
    await settle(1000);
    return office.heard('hid').length;
  };
  const hasPointer = () => screen.queryByTestId('pointer') !== null;
  await office.say({ type: 'screen_info', width: 1080, height: 2400 });
  await showImage(1080, 2400);
  expect([shape(), hasPointer(), await tap()]).toEqual([2.22, true, 3]);

  await office.say({ type: 'video_source', source: 'camera' });
  // Upright phones send their camera's image lying, and say how to turn it.
  await showImage(1280, 720);
  expect([shape(), hasPointer(), await tap()]).toEqual([1.78, false, 0]);

  await office.say({ type: 'video_source', source: 'screen' });
  expect([shape(), hasPointer(), await tap()]).toEqual([2.22, true, 3]);
});

test.each([
  ['can’t be controlled shows whole', false, 0.45],
  // Where its taps go, only the phone knows: its maker may not let the video turn along.
  ['obeys is believed', true, 2.22],
])('a phone that is turned in another app, which isn’t told, and %s', async (...given) => {
  const [, available, turned] = given;
  const office = await openOffice({ sendsVideo: true });
  await layOut({ width: 400, height: 800 });
  await office.say({ type: 'screen_info', width: 1080, height: 2400 });
  await office.say({ type: 'control_state', available });
  await showImage(540, 1200);
  expect(shape()).toBe(2.22);
  await showImage(1200, 540);
  expect(shape()).toBe(turned);

  await office.say({ type: 'video_source', source: 'camera' });
  await showImage(1280, 720);
  expect(shape()).toBe(1.78);
  await office.say({ type: 'video_source', source: 'screen' });
  expect(shape()).toBe(2.22);
});

test.each([
  ['upright', { width: 400, height: 800 }, 300],
  ['on its side', { width: 800, height: 400 }, 180],
])(
  'a phone %s leaves its keyboard the room that it takes, while it shows',
  async (_, size, height) => {
    await openOffice();
    await layOut(size);
    await press('Keyboard');
    await showKeyboard(height);
    await settle(2000);
    expect(screen.getByRole('button', { name: /suggestions/i }).parent?.parent).toHaveStyle({
      bottom: height + NAVIGATION_BAR,
    });
    await showKeyboard(null);
    await settle(700);
    expect(hiddenField()).toBeNull();
  },
);

test('what two fingers magnify over the keyboard stays under them, and gets its room when they lift', async () => {
  const office = await openOffice();
  await layOut();
  await office.sendFrame(1600, 900);
  await press('Keyboard');
  await showKeyboard(200);
  await settle(2000);
  expect(roomBelowPicture()).toBe(0);
  const fingers = await spreadFingers();
  expect(roomBelowPicture()).toBe(0);
  await fingers.lift();
  expect(roomBelowPicture()).toBeGreaterThan(200);
});

test('the microphone is heard only while it is on, and is given back to the phone', async () => {
  const office = await openOffice();
  const isHeard = () => office.peer.line('audio')?.isSending;
  const held = () => capture.tracks.filter((track) => !track.isReleased).length;
  await press('More');
  expect([isHeard(), held()]).toEqual([false, 0]);
  await press('Mic');
  expect([isHeard(), held()]).toEqual([true, 1]);
  await press('Mic');
  expect([isHeard(), held()]).toEqual([false, 0]);
  expect(office.heard('mic_state')).toMatchObject([{ on: true }, { on: false }]);

  await press('Mic');
  await act(() => office.peer.become('disconnected'));
  await settle();
  expect(isHeard()).toBe(false);
  await press('Quit');
  expect([held(), capture.streams.size]).toEqual([0, 0]);
});

test('what is written for the remote machine or its user may take several lines', async () => {
  await openOffice();
  // Android keeps a field to the rows that it is told.
  const linesOf = (placeholder: string) => {
    const { multiline, rows, numberOfLines } = screen.getByPlaceholderText(placeholder).props;
    return multiline ? (rows ?? numberOfLines ?? 'any') : 1;
  };
  await press('Keyboard');
  await press(/suggestions/i);
  expect(linesOf(translate('session.composer.placeholder'))).toBe('any');
  await press('More');
  await press('Chat');
  expect(linesOf(translate('chat.placeholder'))).toBe('any');
});

test('offers nothing that needs a native module of its own', async () => {
  await openOffice();
  await press('More');
  expect(screen.queryByRole('button', { name: /^(Sound|Record|Screenshot)$/ })).toBeNull();
});

test('whoever signs in next hears nothing of the device that was reached last', async () => {
  const service = await startApp();
  await signIn();
  await connectToOffice();
  await act(async () => triggerSessionRevoked());
  await settle(1000);
  await signIn();
  const field = () => screen.getByPlaceholderText('123456789');
  expect(field()).toHaveDisplayValue(/^\d{9}$/);

  await act(async () => triggerSessionRevoked());
  await settle(1000);
  const accessToken = jwt({ sub: 'bob', exp: Date.now() / 1000 + 3600 });
  service.on('POST /auth/login', ok({ accessToken, refreshToken: 'r' }));
  await signIn();
  expect(field()).toHaveDisplayValue('');
});
