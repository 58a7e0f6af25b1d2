// What attached keyboards and mice report, in Android's terms.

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
