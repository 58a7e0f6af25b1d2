// A viewer without a screen, for the lab's own tests: it asks for a session and keeps what it hears.
import { setTimeout as pause } from 'node:timers/promises';
import wrtc from '@roamhq/wrtc';
import { io, type Socket } from 'socket.io-client';
import { asObject, asText, type JsonObject, parseJson } from '../../src/common/json.ts';

const CHANNELS = ['hid', 'audio', 'video', 'file', 'term', 'procs', 'clip', 'annot'];
const PIECE = 60_000;
const PATIENCE_MS = 20_000;

/** Asks again and again until there is an answer, other than no. */
export async function eventually<T>(ask: () => T | undefined | Promise<T | undefined>): Promise<T> {
  const end = Date.now() + PATIENCE_MS;
  while (Date.now() < end) {
    const answer = await ask();
    if (answer !== undefined && answer !== false) return answer;
    await pause(20);
  }
  throw new Error(`Nothing came within ${PATIENCE_MS} ms.`);
}

export class TestViewer {
  readonly id: string;
  /** What the signalling server said, in order. */
  readonly events: { event: string; payload: JsonObject }[] = [];
  /** What arrived on each channel, texts parsed. */
  heard: Record<string, JsonObject[]> = {};
  bytes: Record<string, Uint8Array[]> = {};
  readonly #socket: Socket;
  #connection: RTCPeerConnection | undefined;
  #channels = new Map<string, RTCDataChannel>();
  #early: RTCIceCandidateInit[] = [];

  constructor(signalling: string, token: string, id: string) {
    this.id = id;
    this.#socket = io(`${signalling}/signaling`, {
      transports: ['websocket'],
      forceNew: true,
      auth: { token },
      query: { device: id },
    });
    this.#socket.on('connect', () => this.tell('client:register', { clientId: id }));
    this.#socket.onAny((event: string, payload: unknown) => {
      this.events.push({ event, payload: asObject(payload) ?? {} });
    });
    this.#socket.on('disconnect', (reason) => {
      this.events.push({ event: 'disconnect', payload: { reason } });
    });
    this.#socket.on('connect_error', ({ message }) => {
      this.events.push({ event: 'connect_error', payload: { message } });
    });
    this.#socket.on('sdp:answer', async ({ sdp }: { sdp: string }) => {
      await this.#connection?.setRemoteDescription({ type: 'answer', sdp });
      for (const candidate of this.#early.splice(0)) this.#add(candidate);
    });
    this.#socket.on('ice:candidate', ({ candidate }: { candidate: RTCIceCandidateInit }) => {
      if (this.#connection?.remoteDescription) this.#add(candidate);
      else this.#early.push(candidate);
    });
  }

  tell(event: string, payload: object): void {
    this.#socket.emit(event, payload);
  }

  /** The next event of that name, or one that has come already. */
  event(name: string): Promise<JsonObject> {
    return eventually(() => this.events.find(({ event }) => event === name)?.payload);
  }

  /** Sends a request; whether the host lets the viewer in is another matter. */
  async ask(clientId: string, more: object = {}): Promise<void> {
    await this.event('client:registered');
    this.#connection?.close();
    const connection = new wrtc.RTCPeerConnection({ iceServers: [] });
    this.#connection = connection;
    this.heard = {};
    this.bytes = {};
    connection.onicecandidate = ({ candidate }) => {
      if (candidate) this.tell('ice:candidate', { candidate, targetId: clientId });
    };
    connection.addTransceiver('video', { direction: 'recvonly' });
    for (const label of CHANNELS) {
      const channel = connection.createDataChannel(label);
      channel.binaryType = 'arraybuffer';
      channel.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
        if (typeof data !== 'string') keep(this.bytes, label, new Uint8Array(data));
        else keep(this.heard, label, asObject(parseJson(data)) ?? {});
      };
      this.#channels.set(label, channel);
    }
    const offer = await connection.createOffer();
    await connection.setLocalDescription(offer);
    this.tell('connection:request', { clientId, sdp: offer.sdp, offerRefresh: true, ...more });
  }

  async connect(clientId: string, more: object = {}): Promise<void> {
    await this.ask(clientId, more);
    // What is sent before the computer has finished its greeting may overtake itself.
    await this.hears('hid', 'input_secure');
    await eventually(() => CHANNELS.every((label) => this.isOpen(label)));
  }

  /** Offers new addresses on the same connection, as after a change of network. */
  async restartTransport(clientId: string): Promise<void> {
    const connection = this.#connection;
    const offer = await connection?.createOffer({ iceRestart: true });
    await connection?.setLocalDescription(offer);
    this.tell('sdp:offer', { clientId, sdp: offer?.sdp });
    await eventually(() => connection?.signalingState === 'stable');
  }

  say(label: string, message: object): void {
    this.#channels.get(label)?.send(JSON.stringify(message));
  }

  send(label: string, bytes: Uint8Array): void {
    for (let start = 0; start < bytes.length; start += PIECE) {
      this.#channels.get(label)?.send(new Uint8Array(bytes.subarray(start, start + PIECE)));
    }
  }

  isOpen(label: string): boolean {
    return this.#channels.get(label)?.readyState === 'open';
  }

  input(kind: string, fields: object = {}): void {
    this.say('hid', { type: 'hid', kind, ...fields });
  }

  type(text: string): void {
    for (const key of text) this.input('key_down', { key });
  }

  press(...keyCodes: number[]): void {
    for (const keyCode of keyCodes) this.input('key_down', { keyCode });
    for (const keyCode of keyCodes.reverse()) this.input('key_up', { keyCode });
  }

  click({ x, y }: { x: number; y: number }, button = 'Left'): void {
    this.input('mouse_move', { x, y });
    this.input('mouse_down', { button });
    this.input('mouse_up', { button });
  }

  /** The first message on a channel whose `type` or `t` is this one. */
  hears(label: string, type: string): Promise<JsonObject> {
    return eventually(() =>
      this.heard[label]?.find((said) => asText(said.type) === type || asText(said.t) === type),
    );
  }

  leave(): void {
    this.#connection?.close();
    this.#socket.disconnect();
  }

  #add(candidate: RTCIceCandidateInit): void {
    // One that comes after the viewer left is of no use to anybody.
    this.#connection?.addIceCandidate(candidate).catch(() => {});
  }
}

function keep<T>(lists: Record<string, T[]>, label: string, item: T): void {
  lists[label] = [...(lists[label] ?? []), item];
}
