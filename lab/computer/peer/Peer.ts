// The computer's end of one viewer's peer connection. The WebRTC library may fall over when a viewer
// closes a channel during a send, so each connection has a process of its own, whose death is no
// more than a lost connection.
import { type ChildProcess, fork } from 'node:child_process';
import type { FromPeer, Picture, ToPeer } from './peerMessages.ts';

interface PeerEvents {
  answer(sdp: string): void;
  candidate(candidate: RTCIceCandidateInit): void;
  opened(label: string): void;
  closed(label: string): void;
  /** The text, or the bytes, that arrived on a channel. */
  received(label: string, message: string | Uint8Array): void;
  connected(): void;
  /** The connection is gone for good. */
  lost(): void;
  /** Its process has died, and what the viewer said last may have gone with it. */
  crashed(): void;
}

/** By then a viewer has its first picture, which the next start would have delayed. */
const NEXT_SPARE_MS = 1000;

let spare: ChildProcess | undefined;

function launch(): ChildProcess {
  const main = new URL('./main.ts', import.meta.url);
  // A process that could not be started, or written to, is heard of when it closes.
  return fork(main, { execArgv: [], serialization: 'advanced' }).on('error', () => {});
}

/** Starts the process of the next viewer ahead of time. */
export function prepareForViewer(): void {
  if (!spare?.connected) spare = launch();
}

export class Peer {
  /** The two descriptions from which both ends compute the safety code. */
  descriptions: [local?: string, remote?: string] = [];
  connected = false;
  /** How loud the viewer's microphone was in the last second, from 0 to 1. */
  loudness = 0;
  readonly #process: ChildProcess;
  readonly #events: PeerEvents;
  readonly #channels = new Map<string, { given: number; left: number }>();
  readonly #offers: { sdp: string; answered: PromiseWithResolvers<void> }[] = [];
  #isPictureOnItsWay = false;
  #closed = false;

  constructor(events: PeerEvents) {
    this.#events = events;
    this.#process = spare?.connected ? spare : launch();
    spare = undefined;
    setTimeout(prepareForViewer, NEXT_SPARE_MS);
    this.#process.on('message', (message: FromPeer) => !this.#closed && this.#hear(message));
    this.#process.on('close', () => !this.#closed && events.crashed());
  }

  get channels(): string[] {
    return [...this.#channels.keys()];
  }

  /** Answers the first offer, and later ones that restart the transport. */
  take(sdp: string, withTrack: boolean): Promise<void> {
    const answered = Promise.withResolvers<void>();
    this.#offers.push({ sdp, answered });
    this.#tell({ name: 'offer', sdp, withTrack });
    return answered.promise;
  }

  addCandidate(candidate: RTCIceCandidateInit): void {
    this.#tell({ name: 'candidate', candidate });
  }

  /** The bytes of a channel that have not left yet. Texts don't count. */
  waiting(label: string): number {
    const channel = this.#channels.get(label);
    return channel ? channel.given - channel.left : 0;
  }

  /** Gives false when the channel is not open. */
  send(label: string, message: string | Uint8Array): boolean {
    const channel = this.#channels.get(label);
    if (!channel) return false;
    if (typeof message !== 'string') channel.given += message.length;
    this.#tell({ name: 'send', label, message });
    return true;
  }

  /** Gives the media track a picture, unless the one before has not been taken yet. */
  show(picture: Picture): void {
    if (this.#isPictureOnItsWay) return;
    this.#isPictureOnItsWay = true;
    this.#tell({ name: 'picture', picture }, () => {
      this.#isPictureOnItsWay = false;
    });
  }

  closeChannel(label: string): void {
    this.#tell({ name: 'closeChannel', label });
  }

  /** Ends the process as the library's fault does. */
  crash(): void {
    this.#process.kill('SIGKILL');
  }

  close(): void {
    this.#tell({ name: 'close' });
    this.#closed = true;
    this.#channels.clear();
    for (const { answered } of this.#offers.splice(0)) answered.reject(new Error('It is closed.'));
  }

  #tell(message: ToPeer, taken = () => {}): void {
    if (!this.#closed) this.#process.send(message, taken);
  }

  #hear(message: FromPeer): void {
    const events = this.#events;
    switch (message.name) {
      case 'answer': {
        const offer = this.#offers.shift();
        this.descriptions = [message.sdp, offer?.sdp];
        events.answer(message.sdp);
        offer?.answered.resolve();
        break;
      }
      case 'noAnswer':
        this.#offers.shift()?.answered.reject(new Error(message.reason));
        break;
      case 'candidate':
        events.candidate(message.candidate);
        break;
      case 'state':
        this.connected = message.state === 'connected';
        if (this.connected) events.connected();
        if (message.state === 'failed') events.lost();
        break;
      case 'opened':
        this.#channels.set(
          message.label,
          this.#channels.get(message.label) ?? { given: 0, left: 0 },
        );
        events.opened(message.label);
        break;
      case 'closed':
        this.#channels.delete(message.label);
        // A viewer that goes closes its channels long before the transport is known to have failed.
        if (message.label === 'hid') events.lost();
        else events.closed(message.label);
        break;
      case 'received':
        events.received(message.label, message.message);
        break;
      case 'left': {
        const channel = this.#channels.get(message.label);
        if (channel) channel.left = message.bytes;
        break;
      }
      case 'loudness':
        this.loudness = message.loudness;
        break;
    }
  }
}
