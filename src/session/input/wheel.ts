// From two fingers, or the wheel of a real mouse, to the turns of the remote mouse wheel.
import type { AppSettings } from '#/settings/settingsRecord';

type ScrollSensitivity = AppSettings['scrollSensitivity'];

/** What one notch of a wheel sends. */
const WHEEL_NOTCH = 120;
/** The vertical travel of two fingers for one notch, in view points. */
const PX_PER_NOTCH: Record<ScrollSensitivity, number> = { slow: 50, normal: 28, fast: 16 };
const MAX_NOTCHES_PER_EVENT = 10;

/** Turns finger travel into whole notches and keeps the rest; fingers that go up scroll up. */
export function wheelDeltaFromDy(
  travel: number,
  sensitivity: ScrollSensitivity,
): { delta: number; rest: number } {
  const perNotch = PX_PER_NOTCH[sensitivity] ?? PX_PER_NOTCH.normal;
  const notches = Math.trunc(travel / perNotch);
  if (notches === 0) return { delta: 0, rest: travel };
  if (Math.abs(notches) > MAX_NOTCHES_PER_EVENT) {
    // What is beyond is dropped: a wild swipe should not go on scrolling afterwards.
    return { delta: -Math.sign(notches) * MAX_NOTCHES_PER_EVENT * WHEEL_NOTCH, rest: 0 };
  }
  return { delta: -notches * WHEEL_NOTCH, rest: travel - notches * perNotch };
}

export function wheelToDelta(scroll: number): number {
  return Math.round(scroll * WHEEL_NOTCH);
}
