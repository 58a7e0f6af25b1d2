// Lets tests wait for what is still to come, and says what was missing when it never does.
const PATIENCE_MS = 20_000;

export class Arrivals {
  readonly #watchers = new Set<() => void>();

  /** Something arrived: whoever waits looks again. */
  announce(): void {
    for (const look of [...this.#watchers]) look();
  }

  /** What `find` gives, as soon as it gives something. */
  until<Found>(find: () => Found | null | undefined, complaint: () => string): Promise<Found> {
    return new Promise((resolve, reject) => {
      const look = () => {
        const found = find();
        if (found === null || found === undefined) return;
        stop();
        resolve(found);
      };
      const stop = () => {
        clearTimeout(patience);
        this.#watchers.delete(look);
      };
      const patience = setTimeout(() => {
        stop();
        reject(new Error(complaint()));
      }, PATIENCE_MS);
      this.#watchers.add(look);
      look();
    });
  }
}
