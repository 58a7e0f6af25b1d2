// Between the frames that arrive and the one that shows: each is drawn as soon as it comes, but at most
// one for each image of this device's screen. Of those that come meanwhile, only the newest waits.

export class LatestFrame<Frame extends object> {
  readonly #draw: (frame: Frame) => Promise<void>;
  #next: Frame | null = null;
  #isBusy = false;

  constructor(draw: (frame: Frame) => Promise<void>) {
    this.#draw = draw;
  }

  readonly take = (frame: Frame): void => {
    this.#next = frame;
    void this.#drawNewest();
  };

  forget(): void {
    this.#next = null;
  }

  async #drawNewest(): Promise<void> {
    const frame = this.#next;
    if (this.#isBusy || !frame) return;
    this.#next = null;
    this.#isBusy = true;
    // One that fails must not stop all that follow.
    const drawn = this.#draw(frame).catch((error) => console.warn('[Video]', error));
    await Promise.all([drawn, new Promise(requestAnimationFrame)]);
    this.#isBusy = false;
    void this.#drawNewest();
  }
}
