// The virtual-key codes by which Windows knows its keys.

const NAMED_KEY_VK: ReadonlyMap<string, number> = new Map([
  ['Backspace', 8],
  ['Tab', 9],
  ['Enter', 13],
  ['Shift', 16],
  ['Control', 17],
  ['Alt', 18],
  ['CapsLock', 20],
  ['Escape', 27],
  [' ', 32],
  ['PageUp', 33],
  ['PageDown', 34],
  ['End', 35],
  ['Home', 36],
  ['ArrowLeft', 37],
  ['ArrowUp', 38],
  ['ArrowRight', 39],
  ['ArrowDown', 40],
  ['Insert', 45],
  ['Delete', 46],
  ['Meta', 91],
  ...Array.from({ length: 12 }, (_, index): [string, number] => [`F${index + 1}`, 112 + index]),
]);

// The characters that each punctuation key of a US keyboard carries, without and with Shift.
const PUNCTUATION_KEYS: [characters: string, code: number][] = [
  [';:', 186],
  ['=+', 187],
  [',<', 188],
  ['-_', 189],
  ['.>', 190],
  ['/?', 191],
  ['`~', 192],
  ['[{', 219],
  ['\\|', 220],
  [']}', 221],
  ['\'"', 222],
];

const PUNCTUATION_VK: ReadonlyMap<string, number> = new Map([
  ...[...')!@#$%^&*('].map((character, digit): [string, number] => [character, 48 + digit]),
  ...PUNCTUATION_KEYS.flatMap(([characters, code]) =>
    [...characters].map((character): [string, number] => [character, code]),
  ),
]);

/** The code of a named key, or of the key that types a character; accented letters have none. */
export function keyToVk(key: string): number | undefined {
  if (/^[\da-z]$/i.test(key)) return key.toUpperCase().charCodeAt(0);
  return NAMED_KEY_VK.get(key) ?? PUNCTUATION_VK.get(key);
}
