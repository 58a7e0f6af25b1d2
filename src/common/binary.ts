// The bytes of one message. A phone gets them as Base64, and to read that letter by letter is the dearest
// thing its engine can do: they stay text until somebody needs bytes.
import { base64ToBytes, bytesToBase64 } from './base64';

export class EncodedBytes {
  readonly #text: string;
  readonly #start: number;
  readonly #end: number;

  constructor(text: string, start = 0, end = text.length) {
    this.#text = text;
    this.#start = start;
    this.#end = end;
  }

  get base64(): string {
    return this.#text.slice(this.#start, this.#end);
  }

  get length(): number {
    const padding = this.#end < this.#text.length ? 0 : paddingOf(this.#text);
    return ((this.#end - this.#start) / 4) * 3 - padding;
  }

  /** Copies nothing, as an array's. Three bytes are four letters, so it is cut only between threes. */
  subarray(start: number, end?: number): EncodedBytes {
    const letter = (byte: number) => this.#start + (byte / 3) * 4;
    return new EncodedBytes(this.#text, letter(start), end === undefined ? this.#end : letter(end));
  }
}

function paddingOf(text: string): number {
  if (text.endsWith('==')) return 2;
  return text.endsWith('=') ? 1 : 0;
}

export type Binary = Uint8Array<ArrayBuffer> | EncodedBytes;

/** What a data channel has brought, unless it is a text. */
export function binaryOf(data: unknown): Binary | undefined {
  if (data instanceof EncodedBytes) return data;
  return data instanceof ArrayBuffer ? new Uint8Array(data) : undefined;
}

export function bytesOf(data: Binary): Uint8Array<ArrayBuffer> {
  return data instanceof EncodedBytes ? base64ToBytes(data.base64) : data;
}

export function base64Of(data: Binary): string {
  return data instanceof EncodedBytes ? data.base64 : bytesToBase64(data);
}
