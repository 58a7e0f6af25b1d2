// The viewer's end of the "annot" channel. A stroke is sent again and again while it grows; when the
// link can't keep up, only its newest state waits, so drawings arrive late but never pile up.
import { parseJson } from '#/common/json';
import type { DataChannel } from '#/platform/webrtc/peerTypes';
import { type AnnotationMessage, parseAnnotationMessage, serializeAnnotation } from './annotations';
import { type SendText, senderOf } from './serveChannel';

const MAX_BUFFERED_BYTES = 64 * 1024;

export class AnnotationChannel {
  readonly #channel: DataChannel;
  readonly #sendText: SendText;
  readonly #onAnnotation: (message: AnnotationMessage) => void;
  readonly #waiting = new Map<string, AnnotationMessage>();

  constructor(channel: DataChannel, onAnnotation: (message: AnnotationMessage) => void) {
    this.#channel = channel;
    this.#sendText = senderOf(channel);
    this.#onAnnotation = onAnnotation;
    channel.bufferedAmountLowThreshold = MAX_BUFFERED_BYTES / 2;
    channel.addEventListener('bufferedamountlow', () => this.#sendWaiting());
  }

  /** Does nothing while the channel isn't open. */
  send(message: AnnotationMessage): void {
    if (this.#channel.readyState !== 'open') return;
    // Last in the queue, also when an older state waits: a "clear" in between must not undo it.
    this.#waiting.delete(message.id);
    this.#waiting.set(message.id, message);
    this.#sendWaiting();
  }

  onString(text: string): void {
    const message = parseAnnotationMessage(parseJson(text));
    if (message) this.#onAnnotation(message);
  }

  dispose(): void {
    this.#waiting.clear();
  }

  #sendWaiting(): void {
    for (const [id, message] of this.#waiting) {
      if (this.#channel.bufferedAmount > MAX_BUFFERED_BYTES) return;
      this.#waiting.delete(id);
      this.#sendText(serializeAnnotation(message));
    }
  }
}
