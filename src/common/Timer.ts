// One wait at a time: starting it anew forgets the wait before, so a timer has a single owner and a
// single way to end.
export class Timer {
  #handle: ReturnType<typeof setTimeout> | undefined;

  get isRunning(): boolean {
    return this.#handle !== undefined;
  }

  start(milliseconds: number, act: () => void): void {
    this.stop();
    this.#handle = setTimeout(() => {
      this.#handle = undefined;
      act();
    }, milliseconds);
  }

  repeat(milliseconds: number, act: () => void): void {
    this.start(milliseconds, () => {
      this.repeat(milliseconds, act);
      act();
    });
  }

  stop(): void {
    clearTimeout(this.#handle);
    this.#handle = undefined;
  }
}
