// Several loads may be under way at once. An answer counts unless one asked for later is in place
// already, whichever came last.
export class AnswerOrder {
  #asked = 0;
  #inPlace = 0;

  /** Notes a load that begins; gives its number. */
  ask(): number {
    this.#asked += 1;
    return this.#asked;
  }

  isNews(load: number): boolean {
    return load > this.#inPlace;
  }

  put(load: number): void {
    this.#inPlace = load;
  }

  /** Whatever was asked so far no longer counts. */
  outdate(): void {
    this.#inPlace = this.#asked;
  }
}
