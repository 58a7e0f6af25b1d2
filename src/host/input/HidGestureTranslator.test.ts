import { type HidEvent, HidGestureTranslator } from './HidGestureTranslator';

const move = (x: number, y: number) => ({ kind: 'mouse_move', x, y });
const down = (button = 'Left') => ({ kind: 'mouse_down', button });
const UP = { kind: 'mouse_up' };
const wheel = (delta?: number) => ({ kind: 'mouse_wheel', delta });
const key = (key?: string, keyCode?: number) => ({ kind: 'key_down', key, keyCode });

const swipe = (x1: number, y1: number, x2: number, y2: number, durationMs: number) => [
  { type: 'swipe', x1, y1, x2, y2, durationMs },
];
const scroll = (y: number, dy: number) => [
  { type: 'scroll', x: 500, y, dx: 0, dy, durationMs: 140 },
];
const PRESS = [move(100, 100), down()];

// A number is that many milliseconds going by.
test.each<[string, (HidEvent | number)[], object[]]>([
  ['a short press', [...PRESS, 499, move(110, 105), UP], [{ type: 'tap', x: 100, y: 100 }]],
  ['a long one', [...PRESS, 500, UP], [{ type: 'longPress', x: 100, y: 100 }]],
  ['the right button', [move(5, 6), down('Right'), UP], [{ type: 'longPress', x: 5, y: 6 }]],
  ['a flick', [...PRESS, 20, { ...UP, x: 100, y: 116 }], swipe(100, 100, 100, 116, 40)],
  ['a slow drag', [...PRESS, 3000, move(400, 100), UP], swipe(100, 100, 400, 100, 1500)],
  ['a drag off the screen', [...PRESS, 90, move(-50, 9000), UP], swipe(100, 100, 0, 1999, 90)],
  ['a second press', [...PRESS, move(7, 8), down(), UP, UP], [{ type: 'tap', x: 7, y: 8 }]],
  ['the wheel up', [move(500, 800), wheel(1)], scroll(800, -350)],
  ['the wheel down', [move(500, 800), wheel(-240)], scroll(800, 350)],
  ['a character, whatever its code', [key('a', 8)], [{ type: 'text', text: 'a' }]],
  ['one of two halves', [key('😀')], [{ type: 'text', text: '😀' }]],
  ['Enter', [key('Enter', 13), key('\n', 13)], [{ type: 'enter' }, { type: 'enter' }]],
  ['Escape', [key(undefined, 27)], [{ type: 'globalAction', action: 'back' }]],
  [
    'what a phone has no use for',
    [wheel(0), wheel(), key('F1', 112), { kind: 'key_up', keyCode: 8 }],
    [],
  ],
])('%s', (_what, steps, gestures) => {
  const translator = new HidGestureTranslator(() => ({ width: 1000, height: 2000 }));
  let time = 0;
  const made = steps.flatMap((step) => {
    if (typeof step !== 'number') return translator.handle(step, time) ?? [];
    time += step;
    return [];
  });
  expect(made).toEqual(gestures);
});
