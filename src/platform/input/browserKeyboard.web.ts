// Reads the page's keyboard as a phone reads an attached one, and keeps its keys from the browser.
import {
  type HardwareKeyEvent,
  META_ALT_LEFT_ON,
  META_ALT_ON,
  META_ALT_RIGHT_ON,
  META_CAPS_LOCK_ON,
  META_CTRL_ON,
  META_META_ON,
  META_SHIFT_ON,
  UNKNOWN_DEAD_KEY,
} from './hardwareEvents';

// Android's key codes, in runs that begin with the given one, by the browser's names of the keys.
const RUNS: [firstCode: number, names: string][] = [
  [7, 'Digit0 Digit1 Digit2 Digit3 Digit4 Digit5 Digit6 Digit7 Digit8 Digit9'],
  [19, 'ArrowUp ArrowDown ArrowLeft ArrowRight'],
  [29, [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'].map((letter) => `Key${letter}`).join(' ')],
  [55, 'Comma Period AltLeft AltRight ShiftLeft ShiftRight Tab Space'],
  [66, 'Enter Backspace Backquote Minus Equal BracketLeft BracketRight Backslash'],
  [74, 'Semicolon Quote Slash'],
  [81, 'IntlBackslash'],
  [92, 'PageUp PageDown'],
  [111, 'Escape Delete ControlLeft ControlRight CapsLock'],
  [117, 'MetaLeft MetaRight'],
  [122, 'Home End Insert'],
  [131, 'F1 F2 F3 F4 F5 F6 F7 F8 F9 F10 F11 F12'],
  [144, 'Numpad0 Numpad1 Numpad2 Numpad3 Numpad4 Numpad5 Numpad6 Numpad7 Numpad8 Numpad9'],
  [154, 'NumpadDivide NumpadMultiply NumpadSubtract NumpadAdd NumpadDecimal NumpadComma'],
  [160, 'NumpadEnter NumpadEqual'],
  [217, 'IntlRo'],
];

const ANDROID_CODES: ReadonlyMap<string, number> = new Map(
  RUNS.flatMap(([first, names]) =>
    names.split(' ').map((name, index): [string, number] => [name, first + index]),
  ),
);

/** Tells every key until it is stopped. A page cannot keep the few keys that belong to the system. */
export function captureKeyboard(tell: (event: HardwareKeyEvent) => void): () => void {
  const held = new Set<string>();

  const release = (code: string) => {
    const keyCode = ANDROID_CODES.get(code);
    if (!held.delete(code) || keyCode === undefined) return;
    tell({ keyCode, action: 'up', metaState: 0, unicodeChar: 0 });
  };
  const releaseAll = () => {
    for (const code of [...held]) release(code);
  };

  const press = (event: KeyboardEvent) => {
    const { code } = event;
    const keyCode = ANDROID_CODES.get(code);
    if (keyCode === undefined) return;
    keepFromPage(event);
    // Windows puts a Ctrl of its own before AltGr, and a press may come whose last release did not.
    if (event.key === 'AltGraph') release('ControlLeft');
    if (!event.repeat) release(code);
    held.add(code);
    const metaState = metaStateOf(event, held);
    tell({ keyCode, action: 'down', metaState, unicodeChar: unicodeCharOf(event.key) });
  };

  const lift = (event: KeyboardEvent) => {
    if (!ANDROID_CODES.has(event.code)) return;
    keepFromPage(event);
    // A Mac tells of no other release while its command key is down.
    if (event.key === 'Meta') releaseAll();
    else release(event.code);
  };

  const listening = new AbortController();
  const early = { signal: listening.signal, capture: true };
  window.addEventListener('keydown', press, early);
  window.addEventListener('keyup', lift, early);
  // Keys that go up while another window has the keyboard are never heard of.
  window.addEventListener('blur', releaseAll, early);
  return () => listening.abort();
}

function keepFromPage(event: KeyboardEvent): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

function metaStateOf(event: KeyboardEvent, held: ReadonlySet<string>): number {
  const altGr = held.has('AltRight') || event.getModifierState('AltGraph');
  const leftAlt = altGr ? held.has('AltLeft') : event.altKey;
  const ctrl = altGr ? held.has('ControlLeft') || held.has('ControlRight') : event.ctrlKey;
  const bits: [on: boolean, bit: number][] = [
    [event.shiftKey, META_SHIFT_ON],
    [altGr, META_ALT_ON | META_ALT_RIGHT_ON],
    [leftAlt, META_ALT_ON | META_ALT_LEFT_ON],
    [ctrl, META_CTRL_ON],
    [event.metaKey, META_META_ON],
    [event.getModifierState('CapsLock'), META_CAPS_LOCK_ON],
  ];
  return bits.reduce((state, [on, bit]) => (on ? state | bit : state), 0);
}

/** A page is told that a key is dead, but not its accent: the layouts of the app's settings know it. */
function unicodeCharOf(key: string): number {
  if (key === 'Dead') return UNKNOWN_DEAD_KEY;
  const [character, ...more] = key;
  return character && more.length === 0 ? (character.codePointAt(0) ?? 0) : 0;
}
