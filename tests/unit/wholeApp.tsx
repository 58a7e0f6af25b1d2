// The whole app as Android loads it, with none of its own native modules: only the service, the
// signalling server and the libraries' native halves are played. Import it before anything of the
// app, and call `holdClock`.
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { App } from '#/app/App';
import { asObject } from '#/common/json';
import { FakeService, jwt } from './FakeService';
import { layOut } from './hands';
import { jpegOf } from './native/nativeSkia';
import { lastPeer } from './native/nativeWebRtc';
import { FakeSocket, HOST } from './startClient';

/** Every line that the app has opened to the signalling server in this test, oldest first. */
export const sockets: FakeSocket[] = [];

const mockOpenSocket = (_address: string, { auth }: Pick<FakeSocket, 'auth'>) =>
  sockets[sockets.push(Object.assign(new FakeSocket(), { auth })) - 1];
jest.mock('socket.io-client', () => ({
  io: (...asked: Parameters<typeof mockOpenSocket>) => mockOpenSocket(...asked),
}));

export const settle = (ms = 120) => act(() => jest.advanceTimersByTimeAsync(ms));

/** Presses the button of this name that lies on top. */
export async function press(name: string | RegExp): Promise<void> {
  const button = screen.getAllByRole('button', { name }).at(-1);
  if (button) await fireEvent.press(button);
  await settle();
}

export function lastSocket(): FakeSocket {
  const socket = sockets.at(-1);
  if (!socket) throw new Error('The app has opened no line to the signalling server');
  return socket;
}

function tokens() {
  const claims = { sub: 'robin', exp: Math.floor(Date.now() / 1000) + 3600 };
  const accessToken = jwt(claims);
  return { status: 200, body: { accessToken, refreshToken: 'r' } };
}

/** Starts the app, in front. The account has one computer, "Office"; other calls wait for the test. */
export async function startApp(): Promise<FakeService> {
  sockets.length = 0;
  AppState.currentState = 'active';
  const service = new FakeService();
  const office = { id: 'm', clientId: HOST, name: 'Office', platform: 'windows', isOnline: true };
  service.on('POST /auth/login', tokens());
  service.on('POST /auth/refresh', tokens());
  service.on('GET /machines', { status: 200, body: { data: [office] } });
  service.on('GET /organizations', { status: 200, body: [] });
  service.on('POST /turn/config', { status: 503 });
  await render(<App />);
  await settle();
  return service;
}

export async function signIn(): Promise<void> {
  await fireEvent.changeText(screen.getByLabelText('Email address'), 'robin@example.org');
  await fireEvent.changeText(screen.getByLabelText('Password'), 'secret');
  await press('Sign in');
  await settle(1000);
}

type AnswerOptions = { sendsVideo?: boolean; longestMessage?: number | null };

/** "Office" hangs up, and answers the viewer's next request. */
export async function reconnectOffice() {
  const socket = lastSocket();
  await act(() => socket.arrive('client:registered', {}));
  await act(() => lastPeer().channel('hid').close());
  await settle(1000);
  return answerAsOffice(socket, {});
}

/** From the device list into a session with "Office", whose end of the connection the test plays. */
export async function connectToOffice(options: AnswerOptions = {}) {
  await press(/^Office/);
  const socket = lastSocket();
  await act(() => socket.goUp());
  await settle();
  return answerAsOffice(socket, options);
}

async function answerAsOffice(socket: FakeSocket, options: AnswerOptions) {
  const peer = lastPeer();
  await act(() => socket.arrive('sdp:answer', { sdp: peer.hostAnswer(options), fromId: HOST }));
  await settle();
  await act(() => peer.connect());
  await layOut();
  await settle(1000);
  const hid = peer.channel('hid');
  return {
    peer,
    socket,
    /** What the computer says on this channel. */
    async say(message: object, label = 'hid') {
      await act(() => peer.channel(label).say(message));
      await settle();
    },
    /** What it has heard on the control channel since the last look, of these types. */
    heard: (...types: string[]) =>
      hid.heard().filter((message) => types.includes(String(asObject(message)?.type))),
    async sendFrame(width: number, height: number, image = jpegOf(width, height)) {
      const header = new Uint32Array([0, width, height]);
      await this.say(new Uint8Array([...new Uint8Array(header.buffer), ...image]), 'video');
    },
  };
}
