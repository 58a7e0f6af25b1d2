// The list is asked for anew every few seconds, and what lies in it may move just as a finger comes down.
// What has just moved takes no press: it was meant for what was there before.
import { wasMeant } from '#/ui/wasMeant';

/** Nobody has aimed at what stood for less: a screen that opens finds its places. */
const SEEN_MS = 150;
/** A finger that left longer ago has nothing to do with a press: a screen reader or a key makes it. */
const LIFTED_MS = 100;

/** What all that can be pressed lies in, and the card that comes and goes above it. */
type Ground = 'screen' | 'body' | 'list' | 'card';

type Place = { at: number; since: number; movedAt: number };
const ELSEWHERE: Place = { at: Number.NaN, since: -Infinity, movedAt: -Infinity };

export type PressHandlers = { onPressIn: () => void; onPressOut: () => void; onPress: () => void };
/** When the last finger came down, and when it left. */
type Touch = { began: number; ended: number };
const NO_TOUCH: Touch = { began: -Infinity, ended: -Infinity };

export class Stillness {
  readonly #ground = new Map<Ground, Place>();
  /** Null until the list shows for the first time. */
  #rows: Map<string, Place> | null = null;
  #length = 0;
  #shortenedAt = Number.NEGATIVE_INFINITY;
  #touch = NO_TOUCH;

  /** Tells where a part of the screen is now. */
  place(part: Ground, at: number): void {
    this.#ground.set(part, placed(this.#ground.get(part), at));
  }

  /** Tells where the rows are in the list, and after the last one where they end. */
  placeRows(keys: readonly string[], tops: readonly number[]): void {
    const before = this.#rows;
    // One that comes later comes to where another was.
    const newcomer = before ? ELSEWHERE : undefined;
    this.#rows = new Map(
      keys.map((key, row) => [key, placed(before?.get(key) ?? newcomer, tops[row] ?? 0)]),
    );
    const length = tops[keys.length] ?? 0;
    // Scrolled to its end, a list that has become shorter comes down as a whole.
    if (length < this.#length) this.#shortenedAt = performance.now();
    this.#length = length;
  }

  /** For a button on this ground, or in a row. A press counts by its beginning, so one during which
   * things moved doesn't count either. */
  presses(act: () => void, row?: string): PressHandlers {
    return {
      onPressIn: () => {
        this.#touch = { began: performance.now(), ended: Infinity };
      },
      // No press follows where the finger went on to scroll.
      onPressOut: () => {
        this.#touch = { ...this.#touch, ended: performance.now() };
      },
      onPress: () => {
        const now = performance.now();
        const { began, ended } = this.#touch;
        this.#touch = NO_TOUCH;
        const since = now - ended < LIFTED_MS ? began : now;
        if (wasMeant('moved', this.#lastMove(row), since)) act();
      },
    };
  }

  #lastMove(row: string | undefined): number {
    const places = [...this.#ground.values(), row === undefined ? undefined : this.#rows?.get(row)];
    return Math.max(this.#shortenedAt, ...places.map((place) => place?.movedAt ?? -Infinity));
  }
}

function placed(before: Place | undefined, at: number): Place {
  if (before && Object.is(before.at, at)) return before;
  const now = performance.now();
  const wasSeen = before !== undefined && now - before.since >= SEEN_MS;
  return { at, since: now, movedAt: wasSeen ? now : (before?.movedAt ?? -Infinity) };
}
