// A phone's data channel that knows what waits to be sent. The library's own `bufferedAmount` never
// rises: it is the number of bytes that have just left. So the queue is counted here.
import type { DataChannel } from './peerTypes';

type Listener = (event: { data: unknown }) => void;
type EventType = 'message' | 'open' | 'close' | 'error' | 'bufferedamountlow';

const encoder = new TextEncoder();

export class CountedChannel implements DataChannel {
  readonly #channel: DataChannel;
  readonly #findLongest: () => number;
  readonly #onLow = new Set<Listener>();
  #waiting = 0;
  #closeAsked = false;
  bufferedAmountLowThreshold = 0;
  /** Changes nothing here: bytes come as libraryBase64.ts leaves them. */
  binaryType = 'arraybuffer';

  /** `findLongest` gives how many bytes the other end takes at once. */
  constructor(channel: DataChannel, findLongest: () => number) {
    this.#channel = channel;
    this.#findLongest = findLongest;
    // With no threshold to stay above, the library tells of all bytes that leave.
    channel.bufferedAmountLowThreshold = Number.POSITIVE_INFINITY;
    channel.addEventListener('bufferedamountlow', () => this.#left(channel.bufferedAmount));
  }

  get label(): string {
    return this.#channel.label;
  }

  /** The library says "open" until its native half has answered a `close`. */
  get readyState(): string {
    const state = this.#channel.readyState;
    return this.#closeAsked && state !== 'closed' ? 'closing' : state;
  }

  get bufferedAmount(): number {
    return this.#waiting;
  }

  get longestMessage(): number {
    return this.#findLongest();
  }

  /** Fails as in a browser, where the library would drop the data without a word: unless the channel is
   * open, and for a message that is too long, over which the phone would even close the channel. */
  send(data: string | ArrayBuffer): void {
    if (this.readyState !== 'open') throw new Error(`The channel "${this.label}" is not open`);
    const bytes = typeof data === 'string' ? encoder.encode(data).length : data.byteLength;
    if (bytes > this.longestMessage) {
      throw new TypeError(`${bytes} bytes are too long for the channel "${this.label}"`);
    }
    if (typeof data === 'string') this.#channel.send(data);
    else this.#channel.send(data);
    this.#waiting += bytes;
  }

  close(): void {
    this.#closeAsked = true;
    this.#channel.close();
  }

  addEventListener(type: EventType, listener: Listener): void {
    if (type === 'bufferedamountlow') this.#onLow.add(listener);
    else if (type === 'message') this.#channel.addEventListener(type, listener);
    else this.#channel.addEventListener(type, () => listener({ data: undefined }));
  }

  removeEventListener(_type: 'bufferedamountlow', listener: Listener): void {
    this.#onLow.delete(listener);
  }

  #left(bytes: number): void {
    const wasAbove = this.#waiting > this.bufferedAmountLowThreshold;
    this.#waiting = Math.max(0, this.#waiting - bytes);
    if (!wasAbove || this.#waiting > this.bufferedAmountLowThreshold) return;
    for (const listener of [...this.#onLow]) listener({ data: undefined });
  }
}
