// How the session's picture and bars make room for the phone's own keyboard. All sizes are the
// window's, in view points.
import { TERMINAL_LANDSCAPE_SIDE_INSET } from '#/ui/keyboard/keyboardRules';
import type { FrameSize, ViewSize } from '../geometry/pictureRect';

/** Some keyboards claim more of the window than they take. */
const LARGEST_SHARE = 0.6;
/** The height of a keyboard that shows but does not tell its own. */
const USUAL_SHARE = 0.55;
/** How many readings of nothing in a row mean that the system closed the keyboard. */
const IME_CLOSED_TICKS = 4;

type ImeWatchState = { seenOpen: boolean; zeroTicks: number };

export const INITIAL_IME_WATCH: ImeWatchState = { seenOpen: false, zeroTicks: 0 };

/** One reading of the keyboard's height. In landscape some keyboards never tell, so none counts. */
export function nextImeWatch(
  state: ImeWatchState,
  imeHeight: number,
  portrait: boolean,
): { state: ImeWatchState; closed: boolean } {
  if (imeHeight > 0) return { state: { seenOpen: true, zeroTicks: 0 }, closed: false };
  if (!portrait || !state.seenOpen) return { state, closed: false };
  const zeroTicks = state.zeroTicks + 1;
  return { state: { seenOpen: true, zeroTicks }, closed: zeroTicks >= IME_CLOSED_TICKS };
}

export function shownKeyboardHeight(imeHeight: number, windowHeight: number): number {
  return imeHeight > 0 ? imeHeight : USUAL_SHARE * windowHeight;
}

/** Where the composer's bar floats; `compact` puts its two rows side by side. */
export function sessionComposerLayout({
  keyboardHeight,
  width,
  height,
  bottomInset,
}: ViewSize & { keyboardHeight: number; bottomInset: number }): {
  bottom: number;
  sideInset: number;
  compact: boolean;
} {
  const free = boundedKeyboard(keyboardHeight, height) - realLength(bottomInset);
  const compact = width > height;
  return {
    bottom: Math.round(Math.max(0, free)),
    sideInset: compact ? TERMINAL_LANDSCAPE_SIDE_INSET : 0,
    compact,
  };
}

/** In landscape the keyboard leaves no room for the top bar. */
export function sessionTopBarVisible({
  toolbarVisible,
  keyboardVisible,
  width,
  height,
}: ViewSize & { toolbarVisible: boolean; keyboardVisible: boolean }): boolean {
  return toolbarVisible && !(keyboardVisible && width > height);
}

/**
 * The bottom space that lifts the centred picture clear of the keyboard, and no more. It shrinks the
 * picture's area, which moves the picture up by half of it.
 */
export function sessionKeyboardPad({
  keyboardHeight,
  extraHeight,
  width,
  height,
  frame,
  fill,
}: ViewSize & {
  keyboardHeight: number;
  /** Of what floats on the keyboard. */
  extraHeight: number;
  frame: FrameSize | null;
  /** The picture takes the whole area, whatever its shape. */
  fill: boolean;
}): number {
  if (keyboardHeight <= 0) return 0;
  const extra = realLength(extraHeight);
  if (width <= 0 || height <= 0) return keyboardHeight + extra;
  const covered = boundedKeyboard(keyboardHeight, height) + extra;
  if (!frame) return covered;
  const pictureHeight = fill ? height : Math.min(height, (width * frame.h) / frame.w);
  const overlap = (height + pictureHeight) / 2 - (height - covered);
  return Math.min(covered, Math.max(0, Math.ceil(2 * overlap)));
}

function boundedKeyboard(keyboardHeight: number, windowHeight: number): number {
  if (windowHeight <= 0) return Math.max(0, keyboardHeight);
  return Math.min(Math.max(0, keyboardHeight), LARGEST_SHARE * windowHeight);
}

function realLength(length: number): number {
  return Number.isFinite(length) ? Math.max(0, length) : 0;
}
