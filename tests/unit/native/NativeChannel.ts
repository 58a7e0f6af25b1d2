// A data channel below the WebRTC library's JavaScript. The test plays its far end.
import { newTag, sendEvent } from './bridge';

/** A longer queue closes the channel. */
const MAX_QUEUED_BYTES = 16 * 1024 * 1024;
type Message = string | Uint8Array;

export class NativeChannel {
  readonly reactTag = newTag('channel');
  state: 'connecting' | 'open' | 'closing' | 'closed' = 'connecting';
  /** While set, the link takes nothing but what `drain` lets through. */
  stalled = false;
  /** Told of each message that reaches the far end. */
  onHeard: (message: Message) => void = () => {};
  readonly #heard: Message[] = [];
  readonly #queue: { message: Message; bytes: number }[] = [];

  constructor(
    readonly peer: { readonly id: number; readonly longestMessage: number },
    readonly label: string,
    readonly options: { ordered?: boolean; maxRetransmits?: number } = {},
  ) {}

  /** What has reached the far end since the last look; texts are read as JSON. */
  heard(): unknown[] {
    return this.#heard.splice(0).map((one) => (typeof one === 'string' ? JSON.parse(one) : one));
  }

  /** The far end sends bytes, a text, or anything else as JSON. */
  say(message: Message | object): void {
    const isBinary = message instanceof Uint8Array;
    const text = () => (typeof message === 'string' ? message : JSON.stringify(message));
    this.#tell('dataChannelReceiveMessage', {
      type: isBinary ? 'binary' : 'text',
      data: isBinary ? Buffer.from(message).toString('base64') : text(),
    });
  }

  /** The link takes the oldest messages that wait; without a number, all. */
  drain(count = this.#queue.length): void {
    const taken = this.#queue.splice(0, count);
    for (const { message } of taken) {
      this.#heard.push(message);
      this.onHeard(message);
    }
    // For all its name, this is what has just left and not what still waits.
    const bufferedAmount = taken.reduce((sum, { bytes }) => sum + bytes, 0);
    if (bufferedAmount > 0) this.#tell('dataChannelDidChangeBufferedAmount', { bufferedAmount });
  }

  open(): void {
    if (this.state === 'connecting') this.#become('open');
  }

  close(): void {
    if (this.state === 'closed') return;
    this.#queue.length = 0;
    this.#become('closing');
    this.#become('closed');
  }

  /** Nobody is told of a message that can't be sent; a longer one than the far end takes closes it. */
  send(data: string, type: 'text' | 'binary'): void {
    if (this.state !== 'open') return;
    const message = type === 'text' ? data : new Uint8Array(Buffer.from(data, 'base64'));
    const bytes = Buffer.byteLength(message);
    const queued = this.#queue.reduce((sum, one) => sum + one.bytes, bytes);
    if (bytes > this.peer.longestMessage || queued > MAX_QUEUED_BYTES) {
      this.close();
      return;
    }
    this.#queue.push({ message, bytes });
    if (!this.stalled) this.drain();
  }

  describe() {
    const { peer, reactTag, label, state } = this;
    return { peerConnectionId: peer.id, reactTag, label, id: -1, ordered: true, readyState: state };
  }

  #become(state: NativeChannel['state']): void {
    this.state = state;
    this.#tell('dataChannelStateChanged', { id: 1, state });
  }

  #tell(name: string, event: object): void {
    sendEvent(name, { reactTag: this.reactTag, peerConnectionId: this.peer.id, ...event });
  }
}
