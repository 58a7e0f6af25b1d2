import { holdClock } from '../../../tests/unit/holdClock';
import { asked } from '../../../tests/unit/ownModules';
import { GesturePlayer } from './GesturePlayer';
import type { HostGesture } from './HidGestureTranslator';

holdClock();

const OBEYED = { obeysInput: () => true, screenSize: () => ({ width: 1000, height: 2000 }) };

const scroll = (y: number, dy = -350): HostGesture => {
  return { type: 'scroll', x: 500, y, dx: 0, dy, durationMs: 140 };
};
const text = (letter: string): HostGesture => ({ type: 'text', text: letter });
const tap = (x: number): HostGesture => ({ type: 'tap', x, y: 900 });
const drag = (durationMs: number): HostGesture => {
  return { type: 'swipe', x1: 1, y1: 0, x2: 1, y2: 1999, durationMs };
};

/** Plays one order, in which a number is that many milliseconds going by, and gives what the phone was
 * asked to do, and when. */
async function play(steps: (HostGesture | number)[], phone = OBEYED): Promise<string[]> {
  const player = new GesturePlayer(phone);
  const done: string[] = [];
  let time = 0;
  const look = () => {
    for (const call of asked('tap', 'longPress', 'swipe', 'typeText'))
      done.push(`${time}: ${call}`);
  };
  for (const step of [...steps, 5000]) {
    if (typeof step !== 'number') player.play(step, 'ada');
    look();
    for (let left = typeof step === 'number' ? step : 0; left > 0; left -= 10) {
      await jest.advanceTimersByTimeAsync(10);
      time += 10;
      look();
    }
  }
  return done;
}

test.each<[string, (HostGesture | number)[], string[]]>([
  ['a tap, at once', [tap(1)], ['0: tap 1 900']],
  [
    'a gesture once the one before has ended',
    [drag(400), 100, tap(1), tap(2)],
    ['0: swipe 1 0 1 1999 400', '430: tap 1 900', '530: tap 2 900'],
  ],
  [
    'what is typed into what was tapped',
    [tap(1), text('a'), text('b'), 200, text('c')],
    ['0: tap 1 900', '100: typeText a', '100: typeText b', '200: typeText c'],
  ],
  [
    'ten quick scrolls as a few, without lagging behind',
    Array.from({ length: 10 }, () => [scroll(1000), 30]).flat(),
    [
      '0: swipe 500 1000 500 650 140',
      '170: swipe 500 1000 500 160 300',
      '500: swipe 500 1000 500 160 300',
    ],
  ],
  [
    'nothing of a scroll that was taken back',
    [tap(1), scroll(900), scroll(900, 350)],
    ['0: tap 1 900'],
  ],
  [
    'no touch that comes too late, and every letter',
    [drag(1500), drag(1500), tap(1), text('a')],
    ['0: swipe 1 0 1 1999 1500', '1530: swipe 1 0 1 1999 1500', '3060: typeText a'],
  ],
  [
    "scrolls off the system's edges",
    [scroll(10), 200, scroll(1999), 200, scroll(1999, 350), 200, scroll(0, 350)],
    [
      '0: swipe 500 510 500 160 140',
      '200: swipe 500 1840 500 1490 140',
      '400: swipe 500 1490 500 1840 140',
      '600: swipe 500 160 500 510 140',
    ],
  ],
])('%s', async (_what, steps, calls) => {
  expect(await play(steps)).toEqual(calls);
});

test('what waited is not done once its viewer is not obeyed any more', async () => {
  let isObeyed = true;
  const phone = { ...OBEYED, obeysInput: () => isObeyed };
  const player = new GesturePlayer(phone);
  player.play(tap(1), 'ada');
  player.play(tap(2), 'ada');
  player.play(text('a'), 'ada');
  isObeyed = false;
  await jest.advanceTimersByTimeAsync(1000);
  expect(asked('tap', 'typeText')).toEqual(['tap 1 900']);
});
