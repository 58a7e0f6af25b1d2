/*
 * Plays named keys through a Keyboard into pressKey and compares the text that results. Caret and
 * selection are not compared themselves: they show in what later keys do to the text. Each case
 * starts from an empty text and a new keyboard, so Caps Lock doesn't carry over.
 */
import { strictEqual } from 'node:assert/strict';
import { test } from 'node:test';
import { Keyboard } from './keyboard.ts';
import { type EditedText, EMPTY_TEXT, pressKey } from './textEditing.ts';

const KEYS: Record<string, number> = {
  ...{ Backspace: 8, Enter: 13, Shift: 16, Ctrl: 17, Alt: 18, CapsLock: 20, End: 35, Home: 36 },
  ...{ Left: 37, Up: 38, Right: 39, Down: 40, Delete: 46 },
};

/** Keys by name, "+" between keys that are held together; anything else is typed as it stands. */
function edit(...keys: string[]): EditedText {
  const keyboard = new Keyboard();
  let edited = EMPTY_TEXT;
  for (const key of keys) {
    // A name that isn't in KEYS gives the code of its first character, so letters in a combination
    // must be capitals: "Shift+A" becomes 16 and 65.
    const codes = key.split('+').map((name) => KEYS[name] ?? name.charCodeAt(0));
    if (codes.length === 1 && !KEYS[key]) {
      // Goes by whole characters, so an emoji is one stroke although it takes two places.
      for (const character of key) edited = pressKey(edited, keyboard.type(character));
      continue;
    }
    // Pressed in the written order and all held until the end, so Shift or Ctrl has to stand
    // first.
    for (const code of codes) edited = pressKey(edited, keyboard.press(code));
    for (const code of codes) keyboard.release(code);
  }
  return edited;
}

const CASES: [name: string, keys: string[], text: string][] = [
  ['characters and a new line', ['hello', 'Enter', 'you'], 'hello\nyou'],
  ['Shift and Caps Lock cancel out', ['Shift+A', 'CapsLock', 'Shift+B', 'Shift+1'], 'Ab!'],
  ['with Ctrl or Alt a letter is no text', ['a', 'Ctrl+S', 'Alt+F'], 'a'],
  ['Backspace and Delete beside the caret', ['abcd', 'Left', 'Left', 'Backspace', 'Delete'], 'ad'],
  ['an emoji goes as a whole', ['a😀b', 'Left', 'Backspace'], 'ab'],
  ['typing replaces everything selected', ['one', 'Enter', 'two', 'Ctrl+A', 'x'], 'x'],
  ['Shift with arrows selects', ['abcd', 'Shift+Left', 'Shift+Left', 'Backspace'], 'ab'],
  [
    'up and down keep the column',
    ['abc', 'Enter', 'def', 'Left', 'Up', 'x', 'Down', 'y'],
    'abxc\ndefy',
  ],
  ['Home and End stay in their line', ['ab', 'Enter', 'cd', 'Home', 'x', 'End', 'y'], 'ab\nxcdy'],
  ['an empty first line is a line', ['Enter', 'a', 'Up', 'x'], 'x\na'],
];

for (const [name, keys, text] of CASES) test(name, () => strictEqual(edit(...keys).text, text));
