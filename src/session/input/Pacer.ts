// Keeps messages apart: an action that comes too early runs when its time has come, so that the last
// one is never lost.
import { Timer } from '#/common/Timer';

export class Pacer {
  readonly #spacingMs: number;
  readonly #act: () => void;
  readonly #wait = new Timer();
  #lastAt = Number.NEGATIVE_INFINITY;

  constructor(spacingMs: number, act: () => void) {
    this.#spacingMs = spacingMs;
    this.#act = act;
  }

  /** Acts now, or as soon as the spacing allows. */
  ask(): void {
    const early = this.#lastAt + this.#spacingMs - performance.now();
    if (early <= 0) this.#run();
    else if (!this.#wait.isRunning) this.#wait.start(early, () => this.#run());
  }

  /** Acts at once when something still waits. */
  finish(): void {
    if (this.#wait.isRunning) this.#run();
  }

  #run(): void {
    this.#wait.stop();
    this.#lastAt = performance.now();
    this.#act();
  }
}
