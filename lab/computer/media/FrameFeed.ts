// Turns what a display shows into JPEG frames: at most 30 a second, none while nothing changes but a
// slow beat that makes up for a lost one.
import { type Canvas, createCanvas } from '@napi-rs/canvas';
import type { Painter } from '../desktop/paint.ts';
import type { ComputerOptions } from '../options.ts';

const FRAME_MS = 1000 / 30;
const RETRY_MS = 20;
/** What one message of a data channel can carry. */
const LARGEST_FRAME = 250_000;

export interface FrameTaker {
  /** The JPEG quality that it asks for; the lowest one counts for all who look at a display. */
  readonly quality: number;
  /** Takes a whole message of the "video" channel, or says that the channel is still full. */
  show(frame: Uint8Array): boolean;
}

export class FrameFeed {
  readonly #paint: (g: Painter) => void;
  readonly #size: { width: number; height: number };
  readonly #options: Pick<ComputerOptions, 'stillFramesASecond' | 'restless'>;
  readonly #takers = new Set<FrameTaker>();
  /** Whoever has not seen the newest frame yet. */
  readonly #behind = new Set<FrameTaker>();
  /** Encoding takes about as long as a frame may last, so the next ones are begun meanwhile. */
  readonly #free: Canvas[];
  #stale = true;
  /** When the next frame may begin. */
  #due = 0;
  #last: Uint8Array | null = null;
  #encoded: Promise<void> = Promise.resolve();
  #timer: NodeJS.Timeout | undefined;
  #retry: NodeJS.Timeout | undefined;
  #beat: NodeJS.Timeout | undefined;

  constructor(
    size: { width: number; height: number },
    paint: (g: Painter) => void,
    options: Pick<ComputerOptions, 'stillFramesASecond' | 'restless'>,
  ) {
    this.#size = size;
    this.#paint = paint;
    this.#options = options;
    this.#free = [1, 2, 3].map(() => createCanvas(size.width, size.height));
  }

  add(taker: FrameTaker): void {
    this.#takers.add(taker);
    this.changed();
  }

  remove(taker: FrameTaker): void {
    this.#takers.delete(taker);
    this.#behind.delete(taker);
    if (this.#takers.size === 0) this.#rest();
  }

  stop(): void {
    this.#takers.clear();
    this.#behind.clear();
    this.#rest();
  }

  changed(): void {
    this.#stale = true;
    if (this.#timer || this.#takers.size === 0) return;
    const wait = Math.max(0, this.#due - performance.now());
    this.#timer = setTimeout(() => this.#draw(), wait);
  }

  #draw(): void {
    this.#timer = undefined;
    // Without a free canvas the next one to come back draws.
    const canvas = this.#free.pop();
    if (!canvas) return;
    this.#stale = false;
    // A timer that was a little late takes nothing from the next frame.
    this.#due = Math.max(this.#due, performance.now() - FRAME_MS) + FRAME_MS;
    this.#paint(canvas.getContext('2d'));
    const quality = Math.min(...[...this.#takers].map((taker) => taker.quality));
    const image = canvas.encode('jpeg', quality);
    const turn = this.#encoded;
    this.#encoded = (async () => {
      let jpeg = await image;
      if (jpeg.length > LARGEST_FRAME) jpeg = await canvas.encode('jpeg', 40);
      this.#free.push(canvas);
      await turn;
      this.#last = this.#frame(jpeg);
      this.#sendLast(this.#takers);
      if (this.#stale) this.changed();
    })();
    if (this.#options.restless) this.changed();
  }

  #rest(): void {
    clearTimeout(this.#timer);
    clearTimeout(this.#retry);
    clearTimeout(this.#beat);
    this.#timer = undefined;
  }

  #sendLast(takers: Set<FrameTaker>): void {
    const frame = this.#last;
    if (!frame || this.#takers.size === 0) return;
    clearTimeout(this.#beat);
    const beatMs = 1000 / this.#options.stillFramesASecond;
    this.#beat = setTimeout(() => this.#sendLast(this.#takers), beatMs);
    for (const taker of takers) {
      if (taker.show(frame)) this.#behind.delete(taker);
      else this.#behind.add(taker);
    }
    clearTimeout(this.#retry);
    if (this.#behind.size > 0) {
      this.#retry = setTimeout(() => this.#sendLast(this.#behind), RETRY_MS);
    }
  }

  #frame(jpeg: Uint8Array): Uint8Array {
    const frame = new Uint8Array(12 + jpeg.length);
    const header = new DataView(frame.buffer);
    header.setUint32(4, this.#size.width, true);
    header.setUint32(8, this.#size.height, true);
    frame.set(jpeg, 12);
    return frame;
  }
}
