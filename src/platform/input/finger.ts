/** A finger on an area of the screen, in view points from the area's top left corner. */
export type Finger = { id: number; x: number; y: number };

export type TouchAreaProps = {
  /** Gets all fingers that are on the area whenever one comes, moves or goes, and the time of that. */
  onFingers: (fingers: Finger[], at: number) => void;
  /** The system took the touch away. */
  onTouchLost: () => void;
};
