// A data channel for tests: it keeps what was sent and, while `stalled`, holds it in its buffer.
import type { DataChannel } from '#/platform/webrtc/peerTypes';

type Listener = (event: { data: unknown }) => void;

export class FakeChannel implements DataChannel {
  readonly label = 'fake';
  readonly sent: unknown[] = [];
  readonly #listeners: [type: string, listener: Listener][] = [];
  readyState = 'open';
  binaryType = 'blob';
  bufferedAmount = 0;
  bufferedAmountLowThreshold = 0;
  stalled = false;

  send(data: string | ArrayBuffer): void {
    this.sent.push(typeof data === 'string' ? JSON.parse(data) : data);
    if (this.stalled)
      this.bufferedAmount += typeof data === 'string' ? data.length : data.byteLength;
  }

  /** The link takes all that waited. */
  drain(): void {
    this.stalled = false;
    this.bufferedAmount = 0;
    this.emit('bufferedamountlow');
  }

  close(): void {
    this.readyState = 'closed';
    this.emit('close');
  }

  emit(type: string, data?: unknown): void {
    for (const [of, listener] of [...this.#listeners]) if (of === type) listener({ data });
  }

  addEventListener(type: string, listener: Listener): void {
    this.#listeners.push([type, listener]);
  }

  removeEventListener(type: string, listener: Listener): void {
    const index = this.#listeners.findIndex(([of, known]) => of === type && known === listener);
    if (index >= 0) this.#listeners.splice(index, 1);
  }
}
