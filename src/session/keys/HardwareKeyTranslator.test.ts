import {
  META_ALT_LEFT_ON,
  META_ALT_ON,
  META_ALT_RIGHT_ON,
  META_CAPS_LOCK_ON,
  META_CTRL_ON,
  META_SHIFT_ON,
} from '#/platform/input/hardwareEvents';
import type { PhysicalKeyboardLayout } from '#/settings/settingsRecord';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import { HardwareKeyTranslator } from './HardwareKeyTranslator';
import { keyToVk } from './virtualKeys';

const ALT_GR = META_ALT_ON | META_ALT_RIGHT_ON;
const [A, E, Q, X] = [29, 33, 45, 52];
const [ONE, TWO, SEMICOLON, QUOTE, SLASH, SPACE] = [8, 9, 74, 75, 76, 62];
const [LEFT_ARROW, SHIFT, CTRL, ALT_RIGHT, RIGHT_OF_SLASH] = [21, 59, 113, 58, 217];

/** A key's press and release, as short text: typed characters as they are, keys as "+code", "-code". */
function keyboard(layout: PhysicalKeyboardLayout) {
  const translator = new HardwareKeyTranslator(() => layout);
  const event = (action: 'down' | 'up', keyCode: number, metaState = 0, unicodeChar = 0) =>
    written(translator.translate({ action, keyCode, metaState, unicodeChar }));
  return {
    down: (keyCode: number, metaState?: number, unicodeChar?: number) =>
      event('down', keyCode, metaState, unicodeChar),
    up: (keyCode: number, metaState?: number) => event('up', keyCode, metaState),
    stroke: (keyCode: number, metaState?: number, unicodeChar?: number) =>
      [event('down', keyCode, metaState, unicodeChar), event('up', keyCode, metaState)]
        .filter((part) => part !== '')
        .join(' '),
    flush: () => written(translator.flush()),
  };
}

function written(inputs: HidInput[]): string {
  return inputs
    .map((input) => {
      if ('key' in input) return input.key;
      if ('keyCode' in input) return `${input.kind === 'key_down' ? '+' : '-'}${input.keyCode}`;
      throw new Error(`not a key: ${input.kind}`);
    })
    .join(' ');
}

test.each<[string, PhysicalKeyboardLayout, number, number, string]>([
  ['the place of the US "a"', 'fr-FR', A, 0, 'q'],
  ['with Caps Lock', 'fr-FR', A, META_CAPS_LOCK_ON, 'Q'],
  ['with Caps Lock and Shift', 'fr-FR', A, META_CAPS_LOCK_ON | META_SHIFT_ON, 'q'],
  ['Caps Lock leaves accented digits alone', 'fr-FR', TWO, META_CAPS_LOCK_ON, 'é'],
  ['a shortcut follows the printed letter', 'fr-FR', A, META_CTRL_ON, '+81 -81'],
  ['a shortcut with a digit key', 'fr-FR', ONE, META_CTRL_ON, '+49 -49'],
  ['the left Alt makes a shortcut', 'de-DE', Q, META_ALT_ON | META_ALT_LEFT_ON, '+81 -81'],
  ['AltGr types', 'de-DE', Q, ALT_GR, '@'],
  ['AltGr on a key without a third sign', 'de-DE', A, ALT_GR, ''],
  ['AltGr on a listed key without one', 'fr-FR', Q, ALT_GR, ''],
  ['Caps Lock on an accented letter', 'fr-CA', SLASH, META_CAPS_LOCK_ON, 'É'],
  ['the Brazilian semicolon', 'pt-BR', SLASH, 0, ';'],
  ['the Brazilian colon', 'pt-BR', SLASH, META_SHIFT_ON, ':'],
  ['the Brazilian slash', 'pt-BR', RIGHT_OF_SLASH, 0, '/'],
  ['the Brazilian question mark', 'pt-BR', RIGHT_OF_SLASH, META_SHIFT_ON, '?'],
  ['the Brazilian cedilla', 'pt-BR', SEMICOLON, 0, 'ç'],
  ['space', 'es-ES', SPACE, 0, ' '],
  ['Enter', 'es-ES', 66, 0, '+13 -13'],
  ['Enter of the number pad', 'auto', 160, 0, '+13 -13'],
  ['Caps Lock', 'auto', 115, 0, '+20 -20'],
  ['AltGr itself', 'auto', ALT_RIGHT, ALT_GR, '+18 -18'],
  ['a key that nobody knows', 'auto', 999, 0, ''],
])('%s (%s)', (_what, layout, keyCode, metaState, expected) => {
  expect(keyboard(layout).stroke(keyCode, metaState)).toBe(expected);
});

test("the device's own layout types what the device says", () => {
  const { stroke, down } = keyboard('auto');
  const e = 'e'.charCodeAt(0);
  const deadCircumflex = 0x02c6 | 0x8000_0000;
  expect(stroke(A, 0, 'a'.charCodeAt(0))).toBe('a');
  expect(down(QUOTE, 0, deadCircumflex)).toBe('');
  expect(stroke(E, 0, e)).toBe('ê');
  // No accent that there is.
  expect(down(QUOTE, 0, -1)).toBe('');
  expect(stroke(E, 0, e)).toBe('e');
});

test('the number pad types digits in every layout', () => {
  expect(keyboard('fr-FR').stroke(149, 0, '5'.charCodeAt(0))).toBe('5');
});

test('a dead key joins the next letter, or comes before what it cannot join', () => {
  const { stroke } = keyboard('es-ES');
  const afterAcute = (keyCode: number) => `${stroke(QUOTE)}|${stroke(keyCode)}`;
  expect(afterAcute(E)).toBe('|é');
  expect(afterAcute(SPACE)).toBe('|´');
  expect(afterAcute(X)).toBe('|´ x');
  expect(afterAcute(LEFT_ARROW)).toBe('|´ +37 -37');
  expect(afterAcute(QUOTE)).toBe('|´');
  expect(stroke(E)).toBe('é');
});

test('Shift may come between a dead key and its letter', () => {
  const { stroke, down, up } = keyboard('es-ES');
  stroke(QUOTE);
  expect([down(SHIFT), stroke(E, META_SHIFT_ON), up(SHIFT)]).toEqual(['+16', 'É', '-16']);
});

test('a held key repeats; its release names what went down', () => {
  const { down, up, stroke } = keyboard('fr-FR');
  expect([down(A), down(A), up(A)]).toEqual(['q', 'q', '']);
  expect([down(LEFT_ARROW), down(LEFT_ARROW), up(LEFT_ARROW)]).toEqual(['+37', '+37', '-37']);
  expect([down(CTRL), down(A, META_CTRL_ON), up(CTRL), up(A)]).toEqual([
    '+17',
    '+81',
    '-17',
    '-81',
  ]);
  expect(stroke(A)).toBe('q');
});

test('a flush releases all that is held and forgets a waiting accent', () => {
  const { stroke, down, up, flush } = keyboard('es-ES');
  down(CTRL);
  down(LEFT_ARROW, META_CTRL_ON);
  stroke(QUOTE);
  expect(flush()).toBe('-17 -37');
  expect(stroke(E)).toBe('e');
  expect(up(LEFT_ARROW)).toBe('');
  expect(up(CTRL)).toBe('-17');
});

test('keys have the codes by which Windows knows them', () => {
  const keys = ['Enter', 'a', 'Z', '7', '?', ')', 'F12', '\\', 'é', 'Ctrl'];
  expect(keys.map(keyToVk)).toEqual([13, 65, 90, 55, 191, 48, 123, 220, undefined, undefined]);
});
