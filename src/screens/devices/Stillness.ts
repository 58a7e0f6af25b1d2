// The list is asked for anew every few seconds, and what lies in it may move just as a finger comes down.
// What has just moved takes no press: it was meant for what was there before.
const SETTLES_MS = 500;
/** Nobody has aimed at what stood for less: a screen that opens finds its places. */
const SEEN_MS = 150;

/** What all that can be pressed lies in. */
type Ground = 'screen' | 'body' | 'list';

type Place = { at: number; since: number; movedAt: number };
const ELSEWHERE: Place = { at: Number.NaN, since: -Infinity, movedAt: -Infinity };

type PressHandlers = { onPressIn: () => void; onPress: () => void };

export class Stillness {
  readonly #ground = new Map<Ground, Place>();
  #rows = new Map<string, Place>();
  #length = 0;
  #shortenedAt = Number.NEGATIVE_INFINITY;
  #pressedAt: number | null = null;

  /** Tells where a part of the screen is now. */
  place(part: Ground, at: number): void {
    this.#ground.set(part, placed(this.#ground.get(part), at));
  }

  /** Tells where the rows are in the list, and after the last one where they end. */
  placeRows(keys: readonly string[], tops: readonly number[]): void {
    const before = this.#rows;
    // One that comes later comes to where another was.
    const newcomer = before.size > 0 ? ELSEWHERE : undefined;
    this.#rows = new Map(
      keys.map((key, row) => [key, placed(before.get(key) ?? newcomer, tops[row] ?? 0)]),
    );
    const length = tops[keys.length] ?? 0;
    // Scrolled to its end, a list that has become shorter comes down as a whole.
    if (length < this.#length) this.#shortenedAt = performance.now();
    this.#length = length;
  }

  /** For a button on this ground, or in a row. A press counts by its beginning, so one during which
   * things moved doesn't count either. Screen readers press without one. */
  presses(act: () => void, row?: string): PressHandlers {
    return {
      onPressIn: () => {
        this.#pressedAt = performance.now();
      },
      onPress: () => {
        const began = this.#pressedAt ?? performance.now();
        this.#pressedAt = null;
        if (began - this.#lastMove(row) >= SETTLES_MS) act();
      },
    };
  }

  #lastMove(row: string | undefined): number {
    const places = [...this.#ground.values(), row === undefined ? undefined : this.#rows.get(row)];
    return Math.max(this.#shortenedAt, ...places.map((place) => place?.movedAt ?? -Infinity));
  }
}

function placed(before: Place | undefined, at: number): Place {
  if (before?.at === at) return before;
  const now = performance.now();
  const wasSeen = before !== undefined && now - before.since >= SEEN_MS;
  return { at, since: now, movedAt: wasSeen ? now : (before?.movedAt ?? -Infinity) };
}
