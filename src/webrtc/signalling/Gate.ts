// Several waits for one event: each goes on when the gate opens, or when its own time is up.
export class Gate {
  readonly #waiting = new Set<() => void>();

  /** True when the gate opened, false when the time was up first. */
  wait(milliseconds: number): Promise<boolean> {
    return new Promise((resolve) => {
      const timer = setTimeout(() => {
        this.#waiting.delete(goOn);
        resolve(false);
      }, milliseconds);
      const goOn = () => {
        clearTimeout(timer);
        resolve(true);
      };
      this.#waiting.add(goOn);
    });
  }

  open(): void {
    const waiting = [...this.#waiting];
    this.#waiting.clear();
    for (const goOn of waiting) goOn();
  }
}
