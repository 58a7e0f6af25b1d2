// Which character a key types, by the layout that the user chose for the physical keyboard.
import {
  type HardwareKeyEvent,
  META_CAPS_LOCK_ON,
  META_SHIFT_ON,
  UNKNOWN_DEAD_KEY,
} from '#/platform/input/hardwareEvents';
import type { PhysicalKeyboardLayout } from '#/settings/settingsRecord';
import { androidKeyCodeToEKey, isAltGr } from './androidKeys';
import { KEYBOARD_LAYOUT_TABLES, type LayoutKeyEntry } from './layoutTables';

export type KeyResolution =
  { kind: 'char'; char: string } | { kind: 'dead'; accent: string } | { kind: 'none' };

const NOTHING: KeyResolution = { kind: 'none' };
const DEAD = 'dead:';
const ACCENT_BITS = 0x7fff_ffff;
const LAST_CHARACTER = 0x10_ffff;

// Android names some accents by characters that no keyboard types.
const ACCENTS: ReadonlyMap<string, string> = new Map([
  ['\u02c6', '^'],
  ['\u02cb', '`'],
  ['\u02dc', '~'],
]);

// The number pad types the same in every layout, when Num Lock lets it.
const FIRST_NUMPAD_CODE = 144;
const LAST_NUMPAD_CODE = 163;

export function resolveChar(
  layout: PhysicalKeyboardLayout,
  event: HardwareKeyEvent,
): KeyResolution {
  const table = KEYBOARD_LAYOUT_TABLES.get(layout);
  const isNumpad = event.keyCode >= FIRST_NUMPAD_CODE && event.keyCode <= LAST_NUMPAD_CODE;
  if (!table || isNumpad) return resolveUnicode(event.unicodeChar);
  const entry = table.get(event.keyCode);
  return entry ? resolveEntry(entry, event.metaState) : resolveUnlisted(event);
}

function resolveUnicode(code: number): KeyResolution {
  if (code < 0) {
    const bits = code & ACCENT_BITS;
    const isTold = code !== UNKNOWN_DEAD_KEY && bits <= LAST_CHARACTER;
    const accent = isTold ? String.fromCodePoint(bits) : '';
    return { kind: 'dead', accent: ACCENTS.get(accent) ?? accent };
  }
  return code >= 32 && code !== 127 ? { kind: 'char', char: String.fromCodePoint(code) } : NOTHING;
}

function resolveEntry(entry: LayoutKeyEntry, metaState: number): KeyResolution {
  const value = isAltGr(metaState)
    ? entry.altgr
    : isShifted(metaState, entry.caps)
      ? entry.shift
      : entry.base;
  if (!value) return NOTHING;
  return value.startsWith(DEAD)
    ? { kind: 'dead', accent: value.slice(DEAD.length) }
    : { kind: 'char', char: value };
}

/** Letters and the space bar are where a US keyboard has them, unless a layout says otherwise. */
function resolveUnlisted({ keyCode, metaState }: HardwareKeyEvent): KeyResolution {
  const name = androidKeyCodeToEKey(keyCode) ?? '';
  if (name === ' ') return { kind: 'char', char: name };
  if (!/^[a-z]$/.test(name) || isAltGr(metaState)) return NOTHING;
  return { kind: 'char', char: isShifted(metaState, true) ? name.toUpperCase() : name };
}

function isShifted(metaState: number, caps: boolean): boolean {
  const shift = (metaState & META_SHIFT_ON) !== 0;
  const capsLock = (metaState & META_CAPS_LOCK_ON) !== 0;
  return caps ? shift !== capsLock : shift;
}
