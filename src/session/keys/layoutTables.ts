// What the keys of a physical keyboard type in each layout that the user can choose. A key goes by the
// character that it carries on a US keyboard, and lists what it types alone, with Shift and with AltGr.
import type { PhysicalKeyboardLayout } from '#/settings/settingsRecord';
import { ANDROID_KEY_NAMES } from './androidKeys';

export type LayoutKeyEntry = {
  base: string;
  shift: string;
  altgr?: string | undefined;
  /** Caps Lock turns Shift round for this key. */
  caps: boolean;
};

/** "dead:" and an accent stand for a dead key. */
type Keys = Record<string, [base: string, shift: string, altgr?: string]>;

// Keys that a US keyboard lacks. Most phones report the one beside the left Shift as the backslash
// key; those with a layout of their own for it tell the two apart.
const BESIDE_LEFT_SHIFT = '<>';
const BESIDE_RIGHT_SHIFT = 'ro';
const EXTRA_KEY_CODES = new Map([
  [BESIDE_LEFT_SHIFT, 81],
  [BESIDE_RIGHT_SHIFT, 217],
]);

const frenchCanada: Keys = {
  '`': ['#', '|', '\\'],
  1: ['1', '!', '±'],
  2: ['2', '"', '@'],
  3: ['3', '/', '£'],
  4: ['4', '$', '¢'],
  5: ['5', '%', '¤'],
  6: ['6', '?', '¬'],
  7: ['7', '&', '¦'],
  8: ['8', '*', '²'],
  9: ['9', '(', '³'],
  0: ['0', ')', '¼'],
  '-': ['-', '_', '½'],
  '=': ['=', '+', '¾'],
  '[': ['dead:^', '^', '['],
  ']': ['dead:¸', 'dead:¨', ']'],
  '\\': ['<', '>', '}'],
  ';': [';', ':', '~'],
  "'": ['dead:`', 'dead:`', '{'],
  ',': [',', "'"],
  '.': ['.', '.'],
  '/': ['é', 'É', 'dead:´'],
  [BESIDE_LEFT_SHIFT]: ['«', '»', '°'],
};

const frenchFrance: Keys = {
  '`': ['²', '²'],
  1: ['&', '1'],
  2: ['é', '2', '~'],
  3: ['"', '3', '#'],
  4: ["'", '4', '{'],
  5: ['(', '5', '['],
  6: ['-', '6', '|'],
  7: ['è', '7', '`'],
  8: ['_', '8', '\\'],
  9: ['ç', '9', '^'],
  0: ['à', '0', '@'],
  '-': [')', '°', ']'],
  '=': ['=', '+', '}'],
  q: ['a', 'A'],
  w: ['z', 'Z'],
  e: ['e', 'E', '€'],
  '[': ['dead:^', 'dead:¨'],
  ']': ['$', '£', '¤'],
  a: ['q', 'Q'],
  ';': ['m', 'M'],
  "'": ['ù', '%'],
  z: ['w', 'W'],
  m: [',', '?'],
  ',': [';', '.'],
  '.': [':', '/'],
  '/': ['!', '§'],
  '\\': ['<', '>'],
  [BESIDE_LEFT_SHIFT]: ['<', '>'],
};

const spanishSpain: Keys = {
  '`': ['º', 'ª', '\\'],
  1: ['1', '!', '|'],
  2: ['2', '"', '@'],
  3: ['3', '·', '#'],
  4: ['4', '$', '~'],
  5: ['5', '%', '€'],
  6: ['6', '&', '¬'],
  7: ['7', '/'],
  8: ['8', '('],
  9: ['9', ')'],
  0: ['0', '='],
  '-': ["'", '?'],
  '=': ['¡', '¿'],
  e: ['e', 'E', '€'],
  '[': ['dead:`', 'dead:^', '['],
  ']': ['+', '*', ']'],
  ';': ['ñ', 'Ñ'],
  "'": ['dead:´', 'dead:¨', '{'],
  ',': [',', ';'],
  '.': ['.', ':'],
  '/': ['-', '_'],
  '\\': ['<', '>'],
  [BESIDE_LEFT_SHIFT]: ['<', '>'],
};

const germanGermany: Keys = {
  '`': ['dead:^', '°'],
  1: ['1', '!'],
  2: ['2', '"', '²'],
  3: ['3', '§', '³'],
  4: ['4', '$'],
  5: ['5', '%'],
  6: ['6', '&'],
  7: ['7', '/', '{'],
  8: ['8', '(', '['],
  9: ['9', ')', ']'],
  0: ['0', '=', '}'],
  '-': ['ß', '?', '\\'],
  '=': ['dead:´', 'dead:`'],
  q: ['q', 'Q', '@'],
  e: ['e', 'E', '€'],
  y: ['z', 'Z'],
  '[': ['ü', 'Ü'],
  ']': ['+', '*', '~'],
  ';': ['ö', 'Ö'],
  "'": ['ä', 'Ä'],
  z: ['y', 'Y'],
  m: ['m', 'M', 'µ'],
  ',': [',', ';'],
  '.': ['.', ':'],
  '/': ['-', '_'],
  '\\': ['<', '>', '|'],
  [BESIDE_LEFT_SHIFT]: ['<', '>', '|'],
};

const portugueseBrazil: Keys = {
  '`': ["'", '"'],
  1: ['1', '!', '¹'],
  2: ['2', '@', '²'],
  3: ['3', '#', '³'],
  4: ['4', '$', '£'],
  5: ['5', '%', '¢'],
  6: ['6', 'dead:¨', '¬'],
  7: ['7', '&'],
  8: ['8', '*'],
  9: ['9', '('],
  0: ['0', ')'],
  '-': ['-', '_'],
  '=': ['=', '+', '§'],
  q: ['q', 'Q', '/'],
  w: ['w', 'W', '?'],
  e: ['e', 'E', '°'],
  '[': ['dead:´', 'dead:`'],
  ']': ['[', '{', 'ª'],
  c: ['c', 'C', '₢'],
  ';': ['ç', 'Ç'],
  "'": ['dead:~', 'dead:^'],
  ',': [',', '<'],
  '.': ['.', '>'],
  '/': [';', ':'],
  '\\': [']', '}', 'º'],
  [BESIDE_LEFT_SHIFT]: ['\\', '|'],
  [BESIDE_RIGHT_SHIFT]: ['/', '?', '°'],
};

const keyCodes = new Map([
  ...[...ANDROID_KEY_NAMES].map(([code, name]): [string, number] => [name, code]),
  ...EXTRA_KEY_CODES,
]);

type LayoutTable = ReadonlyMap<number | undefined, LayoutKeyEntry>;

function tableOf(keys: Keys): LayoutTable {
  return new Map(
    Object.entries(keys).map(([key, [base, shift, altgr]]) => {
      const caps = base !== shift && base.toUpperCase() === shift;
      return [keyCodes.get(key), { base, shift, altgr, caps }];
    }),
  );
}

/** By layout; "auto" has no table, since the device itself resolves its keys. */
export const KEYBOARD_LAYOUT_TABLES: ReadonlyMap<string, LayoutTable> = new Map(
  Object.entries({
    'fr-CA': tableOf(frenchCanada),
    'fr-FR': tableOf(frenchFrance),
    'es-ES': tableOf(spanishSpain),
    'de-DE': tableOf(germanGermany),
    'pt-BR': tableOf(portugueseBrazil),
  } satisfies Record<Exclude<PhysicalKeyboardLayout, 'auto'>, LayoutTable>),
);
