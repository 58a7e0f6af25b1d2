// A phone host for tests, on the WebRTC library's own JavaScript. The test plays the signalling server
// and the viewers. Call `holdClock`.
import { mediaDevices } from 'react-native-webrtc';
import type { RenewResult } from '#/api/ApiError';
import { asObject } from '#/common/json';
import { CONSENT_TIMEOUT_MS } from '#/host/consent/ConsentDesk';
import { MultiViewerMobileHost } from '#/host/engine/MultiViewerMobileHost';
import { HostSlots } from '#/host/ground/HostSlots';
import { createPeerConnection } from '#/platform/webrtc/webrtc';
import { viewerOffer } from './native/NativePeer';
import { lastPeer } from './native/nativeWebRtc';
import { FakeSocket, HOST } from './startClient';

export const pass = (milliseconds = 0) => jest.advanceTimersByTimeAsync(milliseconds);

/** Time passes as in the background, where no timer runs. */
export const sleepThrough = (milliseconds: number) => jest.setSystemTime(Date.now() + milliseconds);

export const captureScreen = () => mediaDevices.getDisplayMedia({});

/** Takes out of a list what was noted under one name, and gives it. */
function takeOut<Value>(list: [name: string, value: Value][], name: string): Value[] {
  const all = list.splice(0);
  list.push(...all.filter(([of]) => of !== name));
  return all.filter(([of]) => of === name).map(([, value]) => value);
}

/** A host that shares its screen and is known to the server. Viewer "ana" asks with the account
 * "ana's account" and the address ana@example.org, unless a request says otherwise. */
export async function startHost(options: { staticToken?: boolean } = {}) {
  const socket = new FakeSocket();
  const renewToken = jest.fn(async (): Promise<RenewResult> => 'fresh');
  const networkWatchers = new Set<() => void>();
  function onNetworkFound(watcher: () => void) {
    networkWatchers.add(watcher);
    return () => void networkWatchers.delete(watcher);
  }
  const env = { openSocket: () => socket, renewToken, onNetworkFound, createPeerConnection };
  const host = new MultiViewerMobileHost(HOST, [{ urls: 'stun:one' }], env);
  host.setConsentTimeout(CONSENT_TIMEOUT_MS);
  const reports: [slot: string, values: unknown][] = [];
  for (const name of Object.keys(new HostSlots()) as (keyof HostSlots)[]) {
    host[name]((...values: unknown[]) => {
      reports.push([name, values.length === 1 ? values[0] : values]);
    });
  }
  host.setLocalVideoStream(await captureScreen());

  function goUp(): void {
    socket.connected = true;
    socket.arrive('connect');
    socket.arrive('client:registered', { clientId: HOST });
  }
  const connected = host.connect('https://signalling.test', 'token', options);
  goUp();
  await connected;

  async function request(viewerId: string, fields: object = {}): Promise<void> {
    socket.arrive('connection:request', {
      viewerId,
      hostId: `${viewerId}'s account`,
      requesterEmail: `${viewerId}@example.org`,
      sdp: viewerOffer(),
      ...fields,
    });
    await pass();
  }

  /** The newest peer comes up, and its viewer opens its channels. */
  async function connect() {
    const peer = lastPeer();
    peer.connect();
    const hid = peer.openChannel('hid');
    for (const label of ['audio', 'video', 'file', 'term', 'annot']) peer.openChannel(label);
    await pass();
    return {
      peer,
      async say(message: object | string, label = 'hid') {
        peer.channel(label).say(message);
        await pass();
      },
      /** What it has heard on "hid" since the last look: all of it, or of one type. */
      async heard(type?: string) {
        await pass();
        return hid.heard().filter((message) => !type || asObject(message)?.type === type);
      },
    };
  }

  return {
    host,
    socket,
    renewToken,
    goUp,
    networkWatchers,
    request,
    connect,
    /** Comes in by unattended access. */
    async enter(viewerId: string, fields: object = {}) {
      await request(viewerId, { unattended: true, ...fields });
      return connect();
    },
    candidate(fromId: string | undefined, candidate: string) {
      socket.arrive('ice:candidate', { fromId, candidate: { candidate, sdpMid: '0' } });
    },
    /** From now on every admission waits until the test ends its capture request. */
    holdCaptures() {
      const asked: { grant(): void; refuse(error: unknown): void }[] = [];
      host.onEnsureStream(({ onReauthorize }) => {
        onReauthorize(true);
        const capture = new Promise<void>((grant, refuse) => asked.push({ grant, refuse }));
        return capture.finally(() => onReauthorize(false));
      });
      return asked;
    },
    /** What the owner was told in one slot since the last look. */
    told: (slot: keyof HostSlots) => takeOut(reports, slot),
    /** What the server was sent as one event since the last look. */
    sent: (event: string) => takeOut(socket.sent, event),
  };
}
