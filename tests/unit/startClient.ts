// A viewer's client for tests, with a signalling socket and peer connections that do what they are
// told and keep what they were given.
import type {
  IceCandidate,
  IceServer,
  PeerConfiguration,
  SessionDescription,
} from '#/platform/webrtc/peerTypes';
import type { MediaStream, PeerConnection } from '#/platform/webrtc/webrtc';
import type { ConnectionStatus } from '#/webrtc/CallbackSlots';
import type { SignallingSocket, SocketAuth } from '#/webrtc/signalling/socket';
import { WebRTCClient } from '#/webrtc/WebRTCClient';
import { FakeChannel } from './FakeChannel';

export const VIEWER = 'v-111222333';
export const HOST = '444555666';

type PeerEvent = {
  candidate: { toJSON(): IceCandidate } | null;
  track: { kind: string } | null;
  streams: MediaStream[];
};

export class FakePeer implements PeerConnection {
  connectionState = 'new';
  iceConnectionState = 'new';
  localDescription: SessionDescription | null = null;
  remoteDescription: SessionDescription | null = null;
  /** The offer that the other side's description was taken to answer. */
  answeredOffer: string | undefined;
  isClosed = false;
  readonly transceivers: string[] = [];
  readonly channels = new Map<string, FakeChannel>();
  readonly candidates: string[] = [];
  readonly sender = { replaceTrack: jest.fn(async () => {}) };
  readonly setConfiguration = jest.fn();
  readonly #listeners: [type: string, listener: (event: PeerEvent) => void][] = [];
  readonly configuration: PeerConfiguration | undefined;
  #offers = 0;

  constructor(configuration?: PeerConfiguration) {
    this.configuration = configuration;
  }

  createOffer = jest.fn(async (options?: { iceRestart: boolean }) => {
    this.#offers += 1;
    return { sdp: `${options?.iceRestart ? 'restart' : 'offer'} ${this.#offers}` };
  });

  async setLocalDescription(description: SessionDescription): Promise<void> {
    this.localDescription = description;
  }

  async setRemoteDescription(description: SessionDescription): Promise<void> {
    this.remoteDescription = description;
    this.answeredOffer = this.localDescription?.sdp;
  }

  /** Like a real one, it has no use for a candidate before the other side's description. */
  async addIceCandidate({ candidate }: IceCandidate): Promise<void> {
    if (!this.remoteDescription) throw new Error('no remote description');
    this.candidates.push(candidate);
  }

  addTransceiver(kind: string, { direction }: { direction: string }) {
    this.transceivers.push(`${kind} ${direction}`);
    return { sender: this.sender };
  }

  createDataChannel(label: string): FakeChannel {
    const channel = new FakeChannel();
    this.channels.set(label, channel);
    return channel;
  }

  async getStats() {
    return [{ type: 'candidate-pair', nominated: true, currentRoundTripTime: 0.05 }];
  }

  close(): void {
    this.isClosed = true;
  }

  addEventListener(type: string, listener: (event: PeerEvent) => void): void {
    this.#listeners.push([type, listener]);
  }

  emit(type: string, event: Partial<PeerEvent> = {}): void {
    const whole = { candidate: null, track: null, streams: [], ...event };
    for (const [of, listener] of this.#listeners) if (of === type) listener(whole);
  }

  become(state: string): void {
    this.connectionState = state;
    this.iceConnectionState = state;
    this.emit('connectionstatechange');
  }

  channel(label: string): FakeChannel {
    const channel = this.channels.get(label);
    if (!channel) throw new Error(`no channel ${label}`);
    return channel;
  }
}

export class FakeSocket implements SignallingSocket {
  connected = false;
  active = true;
  readonly sent: [event: string, payload: unknown][] = [];
  readonly connect = jest.fn();
  /** The library's manager; its events arrive as "manager ping" and so on. */
  readonly io = {
    engine: { readyState: 'closed' },
    on: (event: string, listener: () => void) => this.on(`manager ${event}`, listener),
  };
  /** Asks the app for what it shows the server. */
  auth: SocketAuth = () => {};
  /** What the server does at once when something is sent. */
  onSent: (event: string, payload: unknown) => void = () => {};
  readonly #listeners: [event: string, listener: (payload: unknown) => void][] = [];
  #onAny: (event: string, payload: unknown) => void = () => {};

  emit(event: string, payload?: unknown): void {
    this.sent.push([event, payload]);
    this.onSent(event, payload);
  }

  on(event: string, listener: (payload: unknown) => void): void {
    this.#listeners.push([event, listener]);
  }

  onAny(listener: (event: string, payload: unknown) => void): void {
    this.#onAny = listener;
  }

  arrive(event: string, payload?: unknown): void {
    this.#onAny(event, payload);
    for (const [of, listener] of this.#listeners) if (of === event) listener(payload);
  }

  /** Comes up, and the server knows the viewer at once. */
  goUp(): void {
    this.connected = true;
    this.arrive('connect');
    this.arrive('client:registered', { clientId: VIEWER });
  }

  goDown(reason?: string): void {
    this.connected = false;
    this.arrive('disconnect', reason);
  }

  disconnect(): void {
    this.goDown();
  }

  count(event: string): number {
    return this.sent.filter(([sent]) => sent === event).length;
  }
}

/** A client whose signalling line is up, with all that it reported. */
export async function startClient(
  token: Parameters<WebRTCClient['connect']>[1] = 'token',
  relay: IceServer = { urls: 'turn:one', username: 'u', credential: 'c' },
) {
  const socket = new FakeSocket();
  const peers: FakePeer[] = [];
  const statuses: (ConnectionStatus & { at: number })[] = [];
  const microphone = { enabled: true, stop: jest.fn() };
  const captureMicrophone = jest.fn(async () => ({
    getTracks: () => [microphone],
    getAudioTracks: () => [microphone],
  }));
  let auth: SocketAuth = () => {};
  const client = new WebRTCClient(VIEWER, [{ urls: 'stun:one' }, relay], 'https://api.test', {
    openSocket: (_address, given) => {
      auth = given;
      return socket;
    },
    createPeerConnection: (configuration) => {
      const peer = new FakePeer(configuration);
      peers.push(peer);
      return peer;
    },
    captureMicrophone,
  });
  client.onStateChange((status) => void statuses.push({ ...status, at: Date.now() }));
  const connected = client.connect('https://signalling.test', token);
  socket.goUp();
  await connected;

  const peer = () => {
    const last = peers.at(-1);
    if (!last) throw new Error('no peer connection');
    return last;
  };
  return {
    client,
    socket,
    peers,
    peer,
    microphone,
    captureMicrophone,
    askedToken: () => new Promise((resolve) => auth(resolve)),
    statuses,
    /** The statuses reported since the last look. */
    reported: () => statuses.splice(0).map(({ status }) => status),
    /** Asks for the host, which answers, and the connection comes up. */
    async reach(...options: [token?: string | null, kind?: 'guest' | 'unattended']) {
      await client.requestConnection(HOST, ...options);
      await this.answer();
    },
    async answer() {
      socket.arrive('sdp:answer', { sdp: 'answer', fromId: 'socket-of-the-host' });
      await jest.advanceTimersByTimeAsync(0);
      peer().become('connected');
    },
  };
}
