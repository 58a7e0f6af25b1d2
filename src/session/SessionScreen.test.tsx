// The whole screen on a phone, with a remote device that does what it is told.
import { isDeepStrictEqual } from 'node:util';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter, StyleSheet } from 'react-native';
import type { MediaStream } from '#/platform/webrtc/webrtc';
import { SettingsProvider } from '#/settings/SettingsProvider';
import { DialogHost } from '#/ui/dialogs/DialogHost';
import { FakeService } from '../../tests/unit/FakeService';
import { layOut, putFinger } from '../../tests/unit/hands';
import { holdClock } from '../../tests/unit/holdClock';
import { drawn, jpegOf } from '../../tests/unit/native/nativeSkia';
import { FakePeer, FakeSocket, HOST } from '../../tests/unit/startClient';
import { sessionColors } from './ground/sessionTheme';
import { SessionScreen } from './SessionScreen';

const mockPeers: FakePeer[] = [];
const mockSockets: FakeSocket[] = [];
const mockOpen = {
  peer: () => mockPeers[mockPeers.push(new FakePeer()) - 1],
  socket: () => mockSockets[mockSockets.push(new FakeSocket()) - 1],
};
jest.mock('#/platform/webrtc/webrtc', () => ({ createPeerConnection: () => mockOpen.peer() }));
jest.mock('#/webrtc/signalling/socket', () => ({ openSignallingSocket: () => mockOpen.socket() }));
jest.mock('#/auth/AuthProvider', () => ({ useAuth: () => ({}) }));

holdClock();
beforeEach(() => {
  mockPeers.length = 0;
  mockSockets.length = 0;
});

const settle = (ms = 0) => act(() => jest.advanceTimersByTimeAsync(ms));
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

async function openScreen() {
  const service = new FakeService();
  const onDisconnect = jest.fn();
  const { unmount } = await render(
    <SettingsProvider>
      <SessionScreen hostId={HOST} jwtToken="token" onDisconnect={onDisconnect} />
      <DialogHost />
    </SettingsProvider>,
  );
  await settle();
  return { service, onDisconnect, unmount };
}

/** The device lets the viewer in, and its control channel opens. */
async function openSession() {
  const opened = await openScreen();
  opened.service.last('POST /turn/config').answer({ status: 503 });
  await settle();
  const socket = mockSockets[0];
  await act(() => socket?.goUp());
  await settle();
  await act(() => socket?.arrive('sdp:answer', { sdp: 'answer', fromId: HOST }));
  await settle();
  const [peer] = mockPeers;
  if (!socket || !peer) throw new Error('nothing was asked for');
  const hid = peer.channel('hid');
  await act(() => {
    peer.become('connected');
    hid.emit('open');
  });
  await settle(1000);
  hid.sent.length = 0;
  return { ...opened, socket, peer, hid, sent: () => hid.sent.splice(0) };
}

async function showImage(peer: FakePeer | undefined, ...image: number[]) {
  const frame = new Uint8Array(12 + image.length);
  new DataView(frame.buffer).setUint32(4, 1920, true);
  new DataView(frame.buffer).setUint32(8, 1080, true);
  frame.set(image, 12);
  await act(() => peer?.channel('video').emit('message', frame.buffer));
  await settle(17);
}

const CTRL_DOWN = { type: 'hid', kind: 'key_down', keyCode: 17 };
const CTRL_UP = { type: 'hid', kind: 'key_up', keyCode: 17 };
const VIEW_ONLY = { type: 'view_only', on: true };

test('a screen that closes while its session is being prepared asks for nothing', async () => {
  const { service, unmount } = await openScreen();
  await unmount();
  for (const request of service.requests) request.answer({ status: 503 });
  await settle(10_000);
  expect(mockSockets).toEqual([]);
});

test('whoever only watches lets go first, and stays a watcher whatever the host says', async () => {
  const { hid, sent } = await openSession();
  await press('System');
  await press('Ctrl');
  await press('More');
  await press('View only');
  expect(sent()).toEqual([CTRL_DOWN, CTRL_UP, VIEW_ONLY]);

  await press('System');
  await press('Ctrl');
  expect(sent()).toEqual([]);

  await act(() => hid.emit('message', '{"type":"posture_state","viewOnly":false}'));
  expect(sent()).toEqual([VIEW_ONLY]);

  // A new connection knows nothing of it.
  await act(() => hid.close());
  await settle(6000);
  const next = mockPeers[1]?.channel('hid');
  await act(() => next?.emit('open'));
  const told = () => next?.sent.filter((message) => isDeepStrictEqual(message, VIEW_ONLY)).length;
  expect(told()).toBe(1);
  // A phone may not hear what comes with the channel's opening.
  await settle(1000);
  expect(told()).toBe(2);
});

test('two reports of the host that come at once both count', async () => {
  const { hid } = await openSession();
  await act(() => {
    hid.emit('message', '{"type":"posture_state","viewOnly":true}');
    hid.emit('message', '{"type":"posture_state","permLevel":"no_files_clipboard"}');
  });
  const banner = (text: RegExp) => screen.queryByText(text) !== null;
  expect(banner(/^View only/)).toBe(true);
  await press('More');
  await press('View only');
  expect([banner(/^View only —/), banner(/^Restricted/)]).toEqual([false, true]);
});

test('leaving releases what is held, ends the session once, and hears nothing more', async () => {
  const complaints = jest.spyOn(console, 'error');
  const { onDisconnect, unmount, socket, peer, hid, sent } = await openSession();
  await press('System');
  await press('Ctrl');
  await press('Quit');
  expect(onDisconnect).toHaveBeenCalledTimes(1);
  await unmount();
  expect(sent()).toEqual([CTRL_DOWN, CTRL_UP]);
  expect(socket.count('session:end')).toBe(1);
  expect(peer.isClosed).toBe(true);

  await act(() => {
    hid.emit('message', '{"type":"chat","text":"Still there?"}');
    peer.become('failed');
    socket.arrive('session:terminated', {});
  });
  await settle(60_000);
  expect(mockPeers).toHaveLength(1);
  expect(complaints).not.toHaveBeenCalled();
});

test('a host that comes back with images in place of a track is seen', async () => {
  const { peer, hid } = await openSession();
  const stream = { toURL: () => 'stream' } as MediaStream;
  await act(() => peer.emit('track', { track: { kind: 'video' }, streams: [stream] }));
  await act(() => hid.close());
  await settle(6000);
  await showImage(mockPeers[1], ...jpegOf(1920, 1080));
  expect(drawn()).toMatchObject([{ image: jpegOf(1920, 1080) }]);
});

test('a banner lets the pointer that lies under it shine through', async () => {
  const { peer, hid } = await openSession();
  await showImage(peer, ...jpegOf(1920, 1080));
  await act(() => hid.emit('message', '{"type":"posture_state","permLevel":"no_files_clipboard"}'));
  await press('More');
  await press('Fit');
  await layOut();
  const banner = () => screen.getByText(/^Restricted/).parent;
  for (const [part, height] of [
    [screen.getByText(/^Connected to /), 44],
    [banner(), 30],
  ] as const) {
    let measured = part;
    while (measured && !measured.props.onLayout) measured = measured.parent;
    await act(() => measured?.props.onLayout({ nativeEvent: { layout: { width: 400, height } } }));
  }
  const colour = () => StyleSheet.flatten(banner()?.props.style).backgroundColor;
  expect(colour()).toBe(sessionColors.bar);
  const finger = await putFinger({ x: 200, y: 700 });
  for (const y of [690, 360]) await finger.moveTo({ x: 200, y });
  await finger.lift();
  expect(colour()).toBe(sessionColors.clearBar);
});

test('a key that was let go into a dead link is let go on the next one', async () => {
  const { peer } = await openSession();
  await press('System');
  await press('Ctrl');
  await settle(1000);
  await press('Ctrl');
  await settle(5000);
  await act(() => peer.become('disconnected'));
  await settle(11_000);
  const next = mockPeers[1]?.channel('hid');
  await act(() => next?.emit('open'));
  expect(next?.sent).toContainEqual(CTRL_UP);
});

test('why a phone obeys nobody is told at first, and again to whoever tries', async () => {
  const { hid } = await openSession();
  const isTold = () => screen.queryByText(/^This device can be viewed, but/) !== null;
  const never = { type: 'control_state', available: false, isForGood: true };
  await act(() => hid.emit('message', JSON.stringify(never)));
  expect(isTold()).toBe(true);
  await settle(10_000);
  expect(isTold()).toBe(false);
  await act(() =>
    DeviceEventEmitter.emit('ZQRHardwareMouse', { type: 'button', button: 'Left', pressed: true }),
  );
  expect(isTold()).toBe(true);
  await settle(10_000);
  expect(isTold()).toBe(false);
});

test('a mouse that is unplugged lets go of its button', async () => {
  const { sent } = await openSession();
  const attach = (hasMouse: boolean) =>
    act(() => DeviceEventEmitter.emit('ZQRHardwareInputDevices', { hasKeyboard: false, hasMouse }));
  await attach(true);
  DeviceEventEmitter.emit('ZQRHardwareMouse', { type: 'button', button: 'Middle', pressed: true });
  sent();
  await attach(false);
  expect(sent()).toEqual([{ type: 'hid', kind: 'mouse_up', button: 'Middle' }]);
});

test('an attached keyboard types on the remote machine, but not what the app itself asks for', async () => {
  const { hid, sent } = await openSession();
  await act(() => hid.emit('message', '{"type":"reboot_capable","capable":true}'));
  const type = (unicodeChar: number) =>
    act(() => {
      const key = { keyCode: 29, metaState: 0, unicodeChar };
      DeviceEventEmitter.emit('ZQRHardwareKey', { ...key, action: 'down' });
      DeviceEventEmitter.emit('ZQRHardwareKey', { ...key, action: 'up' });
    });
  await act(() =>
    DeviceEventEmitter.emit('ZQRHardwareInputDevices', { hasKeyboard: true, hasMouse: false }),
  );
  // The notice about layouts waits for an answer first.
  await type(97);
  expect(sent()).toEqual([]);
  await press('Got it');
  await type(98);
  await press('More');
  await press('Restart');
  await type(99);
  await press('Cancel');
  await type(100);
  expect(sent()).toEqual(['b', 'd'].map((key) => ({ type: 'hid', kind: 'key_down', key })));
});
