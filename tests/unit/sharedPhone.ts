// The whole app as a host: its user's hands, and the server and the viewers who come. See wholeApp.
import { act, screen } from '@testing-library/react-native';
import { AppState, type AppStateStatus } from 'react-native';
import { asObject } from '#/common/json';
import { viewerOffer } from './native/NativePeer';
import { capture } from './native/nativeCapture';
import { lastPeer, peers } from './native/nativeWebRtc';
import { lastSocket, press, settle, signIn, startApp } from './wholeApp';

const watchers = new Set<(state: AppStateStatus) => void>();
Object.assign(AppState, {
  addEventListener(_type: string, watcher: (state: AppStateStatus) => void) {
    watchers.add(watcher);
    return { remove: () => watchers.delete(watcher) };
  },
});

export async function setAppState(state: 'active' | 'background'): Promise<void> {
  AppState.currentState = state;
  await act(async () => {
    for (const watcher of [...watchers]) watcher(state);
  });
  await settle(0);
}

export const shows = (text: string | RegExp) => screen.queryAllByText(text).length > 0;

export async function serverSays(event: string, payload?: unknown): Promise<void> {
  await act(async () => lastSocket().arrive(event, payload));
  await settle();
}

export async function serverAnswers(): Promise<void> {
  lastSocket().connected = true;
  await serverSays('connect');
  await serverSays('client:registered', {});
}

export async function openHostScreen() {
  const service = await startApp();
  service.on('POST /machines/register', { status: 204 });
  service.on('POST /sessions/consent', { status: 204 });
  await signIn();
  await press('Open sharing for this phone');
  return service;
}

/** Up to Android's own question. */
export async function pressStart(): Promise<void> {
  await press('Start sharing');
  if (shows('Share the entire screen')) await press('Continue');
}

export async function startSharing() {
  const service = await openHostScreen();
  await pressStart();
  await serverAnswers();
  return service;
}

/** Android's question stays open until the test answers it. */
export function holdScreenConsent(): (agrees: boolean) => Promise<void> {
  let answer = (_agrees: boolean) => {};
  capture.screenConsent = () =>
    new Promise((resolve) => {
      answer = resolve;
    });
  return async (agrees) => {
    answer(agrees);
    await settle();
  };
}

export function viewerAsks(name: string, more: object = {}): Promise<void> {
  const who = { viewerId: `v-${name}`, hostId: name, requesterEmail: `${name}@example.org` };
  return serverSays('connection:request', { ...who, sdp: viewerOffer(), ...more });
}

/** The viewer who was admitted last finds its way to the phone. */
export async function viewerConnects() {
  const peer = lastPeer();
  await act(async () => peer.connect());
  const hid = await act(async () => peer.openChannel('hid'));
  await settle();
  return {
    peer,
    /** The source that it gets to see now. */
    sees: () => (peer.line('video')?.isSending ? peer.line('video')?.track?.source : undefined),
    async say(message: object) {
      await act(async () => hid.say(message));
      await settle();
    },
    /** What it has heard since the last look, of these types. */
    heard: (...types: string[]) =>
      hid.heard().filter((message) => types.includes(String(asObject(message)?.type))),
    async leave() {
      await act(async () => peer.become('failed'));
      await settle();
    },
  };
}

/** Once the prompt has been seen; earlier it takes no yes. */
export async function accept(): Promise<void> {
  await settle(1000);
  await press('Accept');
}

export async function letIn(name: string) {
  await viewerAsks(name);
  await accept();
  return viewerConnects();
}

/** What the phone still holds of its sharing. */
export const whatLives = () => ({
  tracks: capture.tracks.filter((track) => !track.isReleased).length,
  streams: capture.streams.size,
  peers: peers.filter((peer) => !peer.isClosed).length,
});
export const NOTHING = { tracks: 0, streams: 0, peers: 0 };
