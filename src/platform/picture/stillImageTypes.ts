// A decoded image file, from which smaller copies are made.
export type Size = { width: number; height: number };

export type StillImage = Size & {
  /** A copy of exactly this size: red, green, blue and alpha, not premultiplied, row by row. */
  pixelsAt(size: Size): ArrayLike<number>;
  /** A copy of exactly this size, as Base64. WebP is asked for, at a quality from 0 to 1; an encoder
   * without it gives another type. */
  encodeAt(size: Size, quality: number): string;
  release(): void;
};
