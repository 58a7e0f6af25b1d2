// The list is asked for anew every few seconds, and what lies in it may move just as a finger comes down.
// What has just moved takes no press: it was meant for what was there before.
const SETTLES_MS = 500;
/** Nobody has aimed at what stood for less: a screen that opens finds its places. */
const SEEN_MS = 150;

type PressHandlers = { onPressIn: () => void; onPress: () => void };

export class Stillness {
  readonly #places = new Map<string, { at: string | number; since: number }>();
  #movedAt = Number.NEGATIVE_INFINITY;
  #pressedAt: number | null = null;

  /** Tells where a part of the screen is now. When it has moved, so has whatever lies in it. */
  place(part: string, at: string | number): void {
    const before = this.#places.get(part);
    if (before?.at === at) return;
    const since = performance.now();
    this.#places.set(part, { at, since });
    if (before && since - before.since >= SEEN_MS) this.#movedAt = since;
  }

  /** For a button in such a part. A press counts by its beginning, so one during which things moved
   * doesn't count either. Screen readers press without one. */
  presses(act: () => void): PressHandlers {
    return {
      onPressIn: () => {
        this.#pressedAt = performance.now();
      },
      onPress: () => {
        const began = this.#pressedAt ?? performance.now();
        this.#pressedAt = null;
        if (began - this.#movedAt >= SETTLES_MS) act();
      },
    };
  }
}
