// Between the frames that arrive and the one that shows: at most one is drawn for each image of this
// device's screen, always the newest, and none ever waits behind another.

type Frame = Uint8Array<ArrayBuffer>;

export class LatestFrame {
  readonly #draw: (frame: Frame) => Promise<void>;
  #next: Frame | null = null;
  #isBusy = false;

  constructor(draw: (frame: Frame) => Promise<void>) {
    this.#draw = draw;
  }

  readonly take = (frame: Frame): void => {
    this.#next = frame;
    this.#schedule();
  };

  forget(): void {
    this.#next = null;
  }

  #schedule(): void {
    if (this.#isBusy || !this.#next) return;
    this.#isBusy = true;
    requestAnimationFrame(() => void this.#drawNext());
  }

  async #drawNext(): Promise<void> {
    const frame = this.#next;
    this.#next = null;
    // One that fails must not stop all that follow.
    if (frame) await this.#draw(frame).catch((error) => console.warn('[Video]', error));
    this.#isBusy = false;
    this.#schedule();
  }
}
