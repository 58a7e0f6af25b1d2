// Puts together an image that was copied on the remote computer: an announcement, its bytes in order,
// an end mark. What doesn't add up is dropped, so nobody saves a damaged picture.
import { type Binary, bytesOf } from '#/common/binary';
import { asObject, parseJson } from '#/common/json';

export const MAX_CLIP_IMAGE_BYTES = 50 * 1024 * 1024;

type Arrival = { id: unknown; total: number; received: number; chunks: Uint8Array[] };

export class ClipboardImageReceiver {
  readonly #onImage: (png: Uint8Array<ArrayBuffer>) => void;
  readonly #log: (text: string) => void;
  #disposed = false;
  #arrival: Arrival | null = null;

  constructor(
    onImage: (png: Uint8Array<ArrayBuffer>) => void,
    log: (text: string) => void = console.warn,
  ) {
    this.#onImage = onImage;
    this.#log = (text) => log(`[ClipboardImageReceiver] ${text}`);
  }

  onString(text: string): void {
    const message = this.#disposed ? undefined : asObject(parseJson(text));
    if (message?.t === 'img') this.#begin(message.id, message.total);
    else if (message?.t === 'end') this.#end(message.id);
    else if (message?.t === 'cancel') this.#arrival = null;
  }

  onBinary(chunk: Binary): void {
    const arrival = this.#arrival;
    if (!arrival) return;
    arrival.received += chunk.length;
    if (arrival.received > arrival.total) {
      this.#log('réception: dépassement du total déclaré / plafond, abandon');
      this.#arrival = null;
    } else {
      // One at a time: all of a large image at its end would stop the app.
      arrival.chunks.push(bytesOf(chunk));
    }
  }

  dispose(): void {
    this.#disposed = true;
    this.#arrival = null;
  }

  #begin(id: unknown, total: unknown): void {
    if (typeof total !== 'number' || !Number.isInteger(total) || total < 1) {
      this.#log('réception image refusée (taille)');
    } else if (total > MAX_CLIP_IMAGE_BYTES) {
      this.#log('réception image refusée (plafond)');
    } else {
      this.#arrival = { id, total, received: 0, chunks: [] };
    }
  }

  #end(id: unknown): void {
    const arrival = this.#arrival;
    if (!arrival || arrival.id !== id) return;
    this.#arrival = null;
    if (arrival.received !== arrival.total) {
      this.#log(`réception incomplète (${arrival.received}/${arrival.total}), abandon`);
      return;
    }
    const image = new Uint8Array(arrival.total);
    let offset = 0;
    for (const chunk of arrival.chunks) {
      image.set(chunk, offset);
      offset += chunk.length;
    }
    this.#onImage(image);
  }
}
