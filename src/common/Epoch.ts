// Tells a late answer from a current one. Whoever waits begins an epoch first and asks, when the
// answer comes, whether that epoch still runs; a newer one, or the owner's end, closes it.
export class Epoch {
  #current = 0;

  /** Closes what ran before and gives the test for "still current". */
  begin(): () => boolean {
    this.#current += 1;
    return this.watch();
  }

  /** The test for "still current" of the epoch that runs now. */
  watch(): () => boolean {
    const mine = this.#current;
    return () => mine === this.#current;
  }

  end(): void {
    this.#current += 1;
  }
}
