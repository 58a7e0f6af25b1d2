import type { HidInput } from '#/webrtc/channels/hidMessages';
import { releaseModifiers, toggleModifier } from '../keys/modifiers';
import { SYSTEM_SHORTCUTS } from '../keys/systemShortcuts';
import {
  type ComposerStep,
  composerBackspaceKey,
  composerHidMessages,
  composerSubmit,
  composerTextChange,
  INITIAL_COMPOSER_STATE,
} from './composer';
import {
  afterTyping,
  CAPTURE_SENTINEL,
  directInputs,
  putBack,
  UNTOUCHED_FIELD,
} from './directTyping';
import { effectiveKeyboardInputMode } from './keyboardMode';
import {
  INITIAL_IME_WATCH,
  nextImeWatch,
  sessionComposerLayout,
  sessionKeyboardPad,
  sessionTopBarVisible,
} from './keyboardRoom';

const press = (keyCode: number): HidInput[] => [
  { kind: 'key_down', keyCode },
  { kind: 'key_up', keyCode },
];
const type = (text: string): HidInput[] => [...text].map((key) => ({ kind: 'key_down', key }));
const [ENTER, BACKSPACE] = [press(13), press(8)];

test.each([
  ['suggestions', false, false, 'suggestions'],
  ['suggestions', true, false, 'direct'],
  ['suggestions', false, true, 'direct'],
  ['direct', false, false, 'direct'],
] as const)('%s, secret asked for: %s, modifier held: %s: %s', (preferred, secret, held, mode) => {
  const situation = { preferred, secureDesktop: secret, modifiersActive: held };
  expect(effectiveKeyboardInputMode(situation)).toBe(mode);
});

describe('the composer', () => {
  /** Plays steps at their times; gives what each one sends. */
  function play(...steps: [at: number, act: 'send' | 'backspace' | { write: string }][]) {
    let state = INITIAL_COMPOSER_STATE;
    return steps.map(([at, act]) => {
      let step: ComposerStep;
      if (act === 'send') step = composerSubmit(state, at);
      else if (act === 'backspace') step = composerBackspaceKey(state, at);
      else step = composerTextChange(state, act.write, at);
      state = step.state;
      return composerHidMessages(step.action);
    });
  }

  test('sends a text as a whole, then waits before an empty line means Enter', () => {
    expect(play([0, { write: 'hello' }], [100, 'send'], [599, 'send'], [600, 'send'])).toEqual([
      [],
      type('hello'),
      [],
      ENTER,
    ]);
  });

  test.each([
    ['a line break inside', 'a\r\nb', [...type('a'), ...ENTER, ...type('b')]],
    ['an emoji', '👍🏽', type('👍🏽')],
  ])('%s', (_what, write, sent) => {
    expect(play([0, { write }], [1, 'send'])[1]).toEqual(sent);
  });

  test('the return key sends; a pasted line end is dropped', () => {
    expect(play([0, { write: 'hi' }], [1, { write: 'hi\n' }])[1]).toEqual(type('hi'));
    expect(play([0, { write: 'hi' }], [1, { write: 'h\ni' }])[1]).toEqual(type('hi'));
    expect(play([0, { write: 'pasted\n' }], [1, 'send'])).toEqual([[], type('pasted')]);
  });

  test('a Backspace that cleared the line deletes on the remote machine only after a pause', () => {
    expect(
      play(
        [0, { write: 'a' }],
        [10, 'backspace'],
        [10, { write: '' }],
        [300, 'backspace'],
        [900, 'backspace'],
        [1600, 'backspace'],
        [1650, 'backspace'],
      ),
    ).toEqual([[], [], [], [], [], BACKSPACE, BACKSPACE]);
  });
});

describe('direct typing', () => {
  /** What stands on the remote machine after each change that a keyboard makes to the field, whose texts
   * are given without the sentinel. */
  function typed(changes: string[], before = UNTOUCHED_FIELD): string {
    let field = before;
    const remote: string[] = [];
    for (const change of changes) {
      const text = CAPTURE_SENTINEL + change;
      for (const input of directInputs(text, field, false) ?? []) {
        if ('key' in input) remote.push(input.key);
        else if (input.kind === 'key_down') remote.pop();
      }
      field = afterTyping(text, field);
    }
    return remote.join('');
  }
  const letters = (text: string) => [...text].map((_, at) => text.slice(0, at + 1));

  test.each([
    ['letter by letter', letters('hello all'), 'hello all'],
    ['letters taken back', ['h', 'hi', 'h', 'ho'], 'ho'],
    ['a word put right at its end', [...letters('teh'), 'the', 'the '], 'the '],
    ['a full stop for two spaces', ['a', 'a ', 'a', 'a. '], 'a. '],
    ['Korean, whose letters move on', ['ㅎ', '하', '한', '하나'], '하나'],
    ['Vietnamese', ['v', 'vi', 'vie', 'viê', 'viêt', 'việt'], 'việt'],
    ['Chinese by its sounds', ['n', 'ni', 'ni h', '你好'], '你好'],
    ['a word that was swiped, and one said', ['hello', 'hello there'], 'hello there'],
    ['a long text', letters('all of it '.repeat(30)), 'all of it '.repeat(30)],
  ])('%s', (_what, changes, expected) => {
    expect(typed(changes)).toBe(expected);
  });

  test('a pasted text keeps its lines', () => {
    const pasted = directInputs(`${CAPTURE_SENTINEL}a\nb`, UNTOUCHED_FIELD, false);
    expect(pasted).toEqual([...type('a'), ...ENTER, ...type('b')]);
  });

  test('an emoji goes as one character', () => {
    expect(directInputs(`${CAPTURE_SENTINEL}👍`, UNTOUCHED_FIELD, false)).toEqual(type('👍'));
  });

  const field = (text: string) => CAPTURE_SENTINEL + text;
  test.each([
    ['a new word', 'he', field('h'), type('h')],
    ['the same letter', 'l', field('l'), type('l')],
    ['a pasted text', 'hello', field('good'), type('good')],
    ['a letter that was faster', 'hello', field('hellox'), type('x')],
    ['a letter after a word that the keyboard kept', 'a ', field('a b'), type('b')],
    ['Backspace in a word that the keyboard kept', 'hello', field('hell'), BACKSPACE],
    ['the kept word itself', 'hello', field('hello'), null],
    ['the kept last word and a letter', 'say hel', field('hell'), type('l')],
    ['Backspace', 'hello', '', BACKSPACE],
  ])('after the field was put back: %s', (_what, before, text, sent) => {
    const typed = { ...UNTOUCHED_FIELD, text: field(before.slice(0, -1)) };
    expect(directInputs(text, putBack(afterTyping(field(before), typed)), false)).toEqual(sent);
  });

  test.each([
    ['the same text once more', 'secret', 'secret'],
    ['a longer one', '10', '10.0.0.7'],
    ['a shorter one', 'there', 'the'],
  ])('pasted or swiped one after the other, each is typed whole: %s', (_what, first, next) => {
    const pasted = afterTyping(field(first), UNTOUCHED_FIELD);
    expect(directInputs(field(next), putBack(pasted), false)).toEqual(type(next));
  });

  test('Backspace in the empty field, again and again, and a letter before it is put back', () => {
    expect(directInputs('', UNTOUCHED_FIELD, false)).toEqual(BACKSPACE);
    const emptied = afterTyping('', UNTOUCHED_FIELD);
    expect(directInputs('', emptied, false)).toEqual(BACKSPACE);
    expect(emptied.text).toBe(CAPTURE_SENTINEL);
    expect(directInputs('b', emptied, false)).toEqual(type('b'));
    expect(directInputs(field('b'), emptied, false)).toEqual(type('b'));
  });

  test('with a modifier held, characters are keys, and those without one are dropped', () => {
    expect(directInputs(field('cé'), UNTOUCHED_FIELD, true)).toEqual(press(67));
  });
});

test('modifiers stay down until they are released, in their order', () => {
  const ctrl = toggleModifier([], 'Control');
  const both = toggleModifier(ctrl.held, 'Shift');
  expect([...ctrl.inputs, ...both.inputs]).toEqual([
    { kind: 'key_down', keyCode: 17 },
    { kind: 'key_down', keyCode: 16 },
  ]);
  expect(releaseModifiers(both.held)).toEqual([
    { kind: 'key_up', keyCode: 17 },
    { kind: 'key_up', keyCode: 16 },
  ]);
  expect(toggleModifier(both.held, 'Control')).toEqual({
    held: ['Shift'],
    inputs: [{ kind: 'key_up', keyCode: 17 }],
  });
});

test('a chord goes down in order and up in reverse', () => {
  const taskManager = SYSTEM_SHORTCUTS.find(({ label }) => label === 'session.sysTaskMgr');
  const codes = taskManager?.inputs.map((input) => 'keyCode' in input && input.keyCode);
  expect(codes).toEqual([17, 16, 27, 27, 16, 17]);
});

test.each([
  ['four readings of nothing', true, [300, 0, 0, 0, 0], true],
  ['a reading in between', true, [300, 0, 0, 300, 0, 0, 0], false],
  ['never seen open', true, [0, 0, 0, 0, 0], false],
  ['landscape', false, [300, 0, 0, 0, 0], false],
])('the system closed the keyboard: %s', (_what, portrait, readings, expected) => {
  let state = INITIAL_IME_WATCH;
  let closed = false;
  for (const height of readings) ({ state, closed } = nextImeWatch(state, height, portrait));
  expect(closed).toBe(expected);
});

test('the composer floats on the keyboard', () => {
  const window = { width: 400, height: 1000, keyboardHeight: 900, bottomInset: 24 };
  expect(sessionComposerLayout(window)).toEqual({ bottom: 576, sideInset: 0, compact: false });
  expect(
    sessionComposerLayout({ ...window, width: 1000, height: 400, bottomInset: Number.NaN }),
  ).toEqual({ bottom: 240, sideInset: 56, compact: true });
});

test('the top bar goes while the keyboard is open in landscape', () => {
  const shown = { toolbarVisible: true, keyboardVisible: true };
  expect(sessionTopBarVisible({ ...shown, width: 800, height: 400 })).toBe(false);
  expect(sessionTopBarVisible({ ...shown, width: 400, height: 800 })).toBe(true);
});

test.each([
  ['just what the picture needs', {}, 25],
  ['a picture that fills the area', { fill: true }, 300],
  ['a bar on the keyboard', { extraHeight: 50 }, 125],
  ['nothing known of the picture', { frame: null, extraHeight: 50 }, 350],
  ['a keyboard that claims everything', { keyboardHeight: 800, fill: true }, 480],
  ['a window not laid out yet', { width: 0, extraHeight: 50 }, 350],
  ['no keyboard', { keyboardHeight: 0, extraHeight: 50 }, 0],
])('room for the keyboard: %s', (_what, situation, expected) => {
  const usual = {
    keyboardHeight: 300,
    extraHeight: 0,
    width: 400,
    height: 800,
    frame: { w: 1920, h: 1080 },
    fill: false,
  };
  expect(sessionKeyboardPad({ ...usual, ...situation })).toBe(expected);
});
