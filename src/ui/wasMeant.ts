// Was this tap meant for what lies here now? A finger is aimed a moment before it comes down, so what has
// changed since then takes no tap. Whoever doubts one asks here.

/** How long a change keeps taps away, in milliseconds. */
export const KEEPS_TAPS_AWAY_MS = {
  /** Something else has come under the very finger that tapped: the second tap of a double tap lands there. */
  uncovered: 350,
  /** A row of a list, or all of it, has moved. */
  moved: 500,
  /** The host screen was left: its entry lies near the way out. */
  hostLeft: 600,
  /** Somebody else's question has come. */
  asked: 1000,
  /** A viewer's request to come in has gone, and with it what its user was about to press. */
  consentGone: 3000,
} as const;

/** Both times are `performance.now()`'s. */
export function wasMeant(
  change: keyof typeof KEEPS_TAPS_AWAY_MS,
  changedAt: number,
  tappedAt = performance.now(),
): boolean {
  return tappedAt - changedAt >= KEEPS_TAPS_AWAY_MS[change];
}
