// What attached keyboards and mice report, in Android's terms.
import { asNumber, asObject, asText } from '#/common/json';

export type HardwareInputState = { hasKeyboard: boolean; hasMouse: boolean };

export type HardwareKeyEvent = {
  /** An Android key code: the place of the key, not what is printed on it. */
  keyCode: number;
  /** A key held down may go down again and again before it goes up. */
  action: 'down' | 'up';
  metaState: number;
  /** The character under the device's own layout; negative for a dead key, whose accent is the rest. */
  unicodeChar: number;
};

export type HardwareMouseEvent =
  /** In view points of the area that the mouse's view covers. */
  | { type: 'move'; x: number; y: number }
  | { type: 'button'; button: string; pressed: boolean }
  /** In notches, positive away from the user. */
  | { type: 'wheel'; scroll: number };

export function readInputState(value: unknown): HardwareInputState {
  const state = asObject(value);
  return { hasKeyboard: state?.hasKeyboard === true, hasMouse: state?.hasMouse === true };
}

export function readKeyEvent(value: unknown): HardwareKeyEvent | null {
  const event = asObject(value);
  const keyCode = asNumber(event?.keyCode);
  const action = event?.action;
  if (keyCode === undefined || (action !== 'down' && action !== 'up')) return null;
  const metaState = asNumber(event?.metaState) ?? 0;
  return { keyCode, action, metaState, unicodeChar: asNumber(event?.unicodeChar) ?? 0 };
}

export function readMouseEvent(value: unknown): HardwareMouseEvent | null {
  const event = asObject(value);
  const [x, y, scroll] = [event?.x, event?.y, event?.scroll].map(asNumber);
  const button = asText(event?.button);
  if (event?.type === 'move' && x !== undefined && y !== undefined) return { type: 'move', x, y };
  if (event?.type === 'wheel' && scroll !== undefined) return { type: 'wheel', scroll };
  if (event?.type !== 'button' || button === undefined) return null;
  return { type: 'button', button, pressed: event.pressed === true };
}

/** The `unicodeChar` of a dead key whose accent is not told: the next character brings it along. */
export const UNKNOWN_DEAD_KEY = -0x8000_0000;

// The bits of `metaState`.
export const META_SHIFT_ON = 1;
export const META_ALT_ON = 2;
export const META_ALT_LEFT_ON = 16;
export const META_ALT_RIGHT_ON = 32;
export const META_CTRL_ON = 4096;
export const META_META_ON = 65_536;
export const META_CAPS_LOCK_ON = 1_048_576;
