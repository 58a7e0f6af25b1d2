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
