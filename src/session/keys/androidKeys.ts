// Android's key codes by name, and what the held modifier keys mean for a key.
import {
  META_ALT_LEFT_ON,
  META_ALT_ON,
  META_ALT_RIGHT_ON,
  META_CTRL_ON,
  META_META_ON,
} from '#/platform/input/hardwareEvents';

// Runs of names, each under the code of its first key. A character names the key that carries it on
// a US keyboard.
const RUNS: [firstCode: number, names: string[]][] = [
  [7, [...'0123456789']],
  [19, ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight']],
  [29, [...'abcdefghijklmnopqrstuvwxyz']],
  [55, [',', '.', 'Alt', 'Alt', 'Shift', 'Shift', 'Tab', ' ']],
  [66, ['Enter', 'Backspace', ..."`-=[]\\;'/"]],
  [92, ['PageUp', 'PageDown']],
  [111, ['Escape', 'Delete', 'Control', 'Control', 'CapsLock']],
  [117, ['Meta', 'Meta']],
  [122, ['Home', 'End', 'Insert']],
  [131, ['F1', 'F2', 'F3', 'F4', 'F5', 'F6', 'F7', 'F8', 'F9', 'F10', 'F11', 'F12']],
  [160, ['Enter']],
];

export const ANDROID_KEY_NAMES: ReadonlyMap<number, string> = new Map(
  RUNS.flatMap(([first, names]) => names.map((name, index) => [first + index, name])),
);

export function androidKeyCodeToEKey(keyCode: number): string | undefined {
  return ANDROID_KEY_NAMES.get(keyCode);
}

/** The keys that type characters: space and all that carry one. */
export function isPrintableClassKeyCode(keyCode: number): boolean {
  return ANDROID_KEY_NAMES.get(keyCode)?.length === 1;
}

/** Whether a key now makes a shortcut instead of a character. The right Alt, AltGr, does not. */
export function isShortcutModifier(metaState: number): boolean {
  if (metaState & (META_CTRL_ON | META_META_ON | META_ALT_LEFT_ON)) return true;
  return (metaState & META_ALT_ON) !== 0 && !isAltGr(metaState);
}

export function isAltGr(metaState: number): boolean {
  return (metaState & META_ALT_RIGHT_ON) !== 0;
}
