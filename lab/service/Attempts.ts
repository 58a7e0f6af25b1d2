// Counts wrong guesses by whatever is guessed at, and locks it for a while after too many.
import { type Clock, MINUTE } from './Clock.ts';

const USUALLY_ALLOWED = 5;
const LOCK_MS = 15 * MINUTE;

export class Attempts {
  readonly #clock: Clock;
  readonly #counts = new Map<string, { left: number; until: number }>();

  constructor(clock: Clock) {
    this.#clock = clock;
  }

  /** The whole minutes for which it is still locked; 0 when it isn't. */
  lockedMinutes(what: string): number {
    const count = this.#counts.get(what);
    if (!count || count.left > 0) return 0;
    return Math.max(0, Math.ceil((count.until - this.#clock.now()) / MINUTE));
  }

  /** Takes one attempt before the guess is looked at, so that guesses made at once count too.
   * Gives how many are left after it. */
  take(what: string, allowed = USUALLY_ALLOWED, lockMs = LOCK_MS): number {
    const now = this.#clock.now();
    const count = this.#counts.get(what);
    const left = (count && count.until > now ? count.left : allowed) - 1;
    this.#counts.set(what, { left, until: now + lockMs });
    return left;
  }

  /** The guess was right. */
  clear(what: string): void {
    this.#counts.delete(what);
  }
}
