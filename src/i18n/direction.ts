// When the layout switch must be told, and when a restart is needed to show a writing direction.
export type DirectionState = {
  /** The direction last asked of the layout switch; true means right to left. */
  pending: boolean;
  /** The direction in force in this launch. */
  native: boolean;
};

export function decideRtl(
  state: DirectionState,
  want: boolean,
): { apply: boolean; pending: boolean; restartNeeded: boolean } {
  return {
    apply: state.pending !== want,
    pending: want,
    restartNeeded: want !== state.native,
  };
}

/** Hebrew and Arabic script. */
const RIGHT_TO_LEFT = /[\u0590-\u06ff]/;
const LETTER = /\p{L}/u;

/** A paragraph runs as its first letter does. A right-to-left sentence that begins with a Latin name
 * would be read from its wrong end, so it gets an unseen right-to-left mark in front. */
export function markRightToLeft(text: string): string {
  const first = LETTER.exec(text)?.[0];
  return first && !RIGHT_TO_LEFT.test(first) && RIGHT_TO_LEFT.test(text) ? `\u200f${text}` : text;
}
