// Two ways to count time that a phone's sleep cannot run out.
import { Timer } from '#/common/Timer';

const STALL_TICK_CLAMP_MS = 1000;

/** One time limit at a time, which stands still while it is suspended. */
export class ForegroundDeadline {
  readonly #timer = new Timer();
  #fire: (() => void) | null = null;
  #remainingMs = 0;
  #armedAt = 0;
  #isSuspended = false;

  arm(milliseconds: number, fire: () => void): void {
    this.#fire = fire;
    this.#remainingMs = milliseconds;
    this.#count();
  }

  clear(): void {
    this.#fire = null;
    this.#timer.stop();
  }

  suspend(): void {
    if (this.#isSuspended) return;
    this.#isSuspended = true;
    this.#timer.stop();
    this.#remainingMs = Math.max(0, this.#remainingMs - Math.max(0, Date.now() - this.#armedAt));
  }

  resume(): void {
    if (!this.#isSuspended) return;
    this.#isSuspended = false;
    this.#count();
  }

  #count(): void {
    const fire = this.#fire;
    if (!fire || this.#isSuspended) return;
    this.#armedAt = Date.now();
    this.#timer.start(this.#remainingMs, () => {
      this.#fire = null;
      fire();
    });
  }
}

/** Idle time, counted in steps. A long gap between two steps was the app's sleep, not the peer's. */
export class StallBudget {
  #idleMs = 0;
  #last = Date.now();

  /** Gives the time since the last progress. */
  tick(madeProgress: boolean): number {
    const now = Date.now();
    const step = Math.min(Math.max(0, now - this.#last), STALL_TICK_CLAMP_MS);
    this.#last = now;
    this.#idleMs = madeProgress ? 0 : this.#idleMs + step;
    return this.#idleMs;
  }
}
