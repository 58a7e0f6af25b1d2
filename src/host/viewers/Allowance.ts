// How much one viewer may do in a stretch of time. It goes by the clock, for no timer runs in the
// background.
export class Allowance {
  readonly #most: number;
  readonly #withinMs: number;
  #since = 0;
  #spent = 0;

  constructor(most: number, withinMs: number) {
    this.#most = most;
    this.#withinMs = withinMs;
  }

  /** False when nothing was left. */
  spend(): boolean {
    const now = Date.now();
    if (Math.abs(now - this.#since) >= this.#withinMs) {
      this.#since = now;
      this.#spent = 0;
    }
    this.#spent += 1;
    return this.#spent <= this.#most;
  }
}
