// Puts a long message together from pieces that arrive in order. A series with a gap is dropped up
// to the next one's first piece.
import { asText, type JsonObject } from '#/common/json';

const MAX_PIECES = 4096;

export class FragmentJoiner {
  #pieces: string[] = [];
  /** 0 while no series runs. */
  #total = 0;

  /** The whole message, once its last piece is there. */
  add({ seq, total, data }: JsonObject): string | undefined {
    if (seq === 0) {
      this.reset();
      if (isPieceCount(total)) this.#total = total;
    }
    const piece = asText(data);
    const fits = this.#total > 0 && seq === this.#pieces.length && total === this.#total;
    if (piece === undefined || !fits) {
      this.reset();
      return undefined;
    }
    this.#pieces.push(piece);
    if (this.#pieces.length < this.#total) return undefined;
    const whole = this.#pieces.join('');
    this.reset();
    return whole;
  }

  reset(): void {
    this.#pieces = [];
    this.#total = 0;
  }
}

function isPieceCount(total: unknown): total is number {
  return typeof total === 'number' && Number.isInteger(total) && total >= 1 && total <= MAX_PIECES;
}
