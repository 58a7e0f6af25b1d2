// How views keep clear of the soft keyboard. All positions are window coordinates, y growing
// downwards; React Native measures views and reports the keyboard from the same origin.
import type { ViewStyle } from 'react-native';

type FlatStyle = Readonly<ViewStyle> | null | undefined;

/** The second reveal, for layouts that settle only after the keyboard has come. */
export const REVEAL_RETRY_MS = 300;
/** Free space kept between a revealed field and the edges of the visible band. */
const REVEAL_MARGIN = 24;
/** Keeps what one types into clear of the screen's sides in landscape. */
export const TERMINAL_LANDSCAPE_SIDE_INSET = 56;

/** How much of a view the keyboard covers; its top is null while it is hidden. */
export function keyboardOverlap(viewBottom: number, keyboardTop: number | null): number {
  if (keyboardTop === null || !Number.isFinite(viewBottom) || !Number.isFinite(keyboardTop)) {
    return 0;
  }
  return Math.max(0, Math.round(viewBottom - keyboardTop));
}

/** The bottom padding that a style sets itself; null when it isn't a number. */
export function basePaddingBottom(style: FlatStyle): number | null {
  const padding = style?.paddingBottom ?? style?.paddingVertical ?? style?.padding ?? 0;
  return typeof padding === 'number' ? padding : null;
}

/** The padding to add for an overlap, of which the content already keeps `bottomInset` free. */
export function keyboardPadding(overlap: number, bottomInset = 0): number {
  const kept = Number.isFinite(bottomInset) ? Math.max(0, bottomInset) : 0;
  return Math.max(0, overlap - kept);
}

/** A sheet's own bottom padding with the safe-area inset added; null when there is none to add. */
export function sheetBottomPadding(
  style: FlatStyle,
  inset: number,
): { paddingBottom: number } | null {
  const base = basePaddingBottom(style);
  return base !== null && Number.isFinite(inset) && inset > 0
    ? { paddingBottom: base + inset }
    : null;
}

/** How far to scroll, positive downwards, to bring a field into the visible band. */
export function revealScrollDelta(
  fieldTop: number,
  fieldBottom: number,
  bandTop: number,
  bandBottom: number,
  margin = REVEAL_MARGIN,
): number {
  if (![fieldTop, fieldBottom, bandTop, bandBottom, margin].every(Number.isFinite)) return 0;
  const top = bandTop + margin;
  const bottom = bandBottom - margin;
  if (bottom <= top) return 0;
  // A field taller than the band moves until its top reaches the band's top, not past it.
  if (fieldBottom > bottom) return Math.round(Math.min(fieldBottom - bottom, fieldTop - top));
  return fieldTop < top ? Math.round(fieldTop - top) : 0;
}

type KeyboardMeasurement = {
  screenY?: number | undefined;
  kbH?: number | undefined;
  kbTop?: number | undefined;
  viewY?: number | undefined;
  viewH?: number | undefined;
  overlap: number;
  bottomInset: number;
  padding: number;
};

/** One log line for one measurement of a named panel. */
export function keyboardDiagLine(panel: string, event: string, values: KeyboardMeasurement) {
  const { screenY, kbH, kbTop, viewY, viewH, overlap, bottomInset, padding } = values;
  const numbers = { screenY, kbH, kbTop, viewY, viewH, overlap, bottomInset, padding };
  const parts = Object.entries(numbers).map(
    ([name, value]) =>
      `${name}=${value !== undefined && Number.isFinite(value) ? Math.round(value) : '-'}`,
  );
  return ['[kbd]', panel, event, ...parts].join(' ');
}
