import type { Finger } from '#/platform/input/finger';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import { viewPointToHost } from '../geometry/pointMapping';
import { Viewport } from '../geometry/Viewport';
import { NO_ZOOM } from '../geometry/zoom';
import { type PointerSettings, RemotePointer } from './RemotePointer';
import { allowedGestures, TouchGestures } from './TouchGestures';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** A picture of 1920 × 1080 in an area of 960 × 540: a finger's travel counts twice. */
function picture({
  frame = true,
  isPhone = false,
  hasMark = true,
  ...chosen
}: Partial<PointerSettings> & { frame?: boolean; isPhone?: boolean; hasMark?: boolean } = {}) {
  const sent: string[] = [];
  const viewport = new Viewport();
  viewport.setView({ width: 960, height: 540 });
  if (frame) viewport.setFrame(1920, 1080);
  if (hasMark) viewport.notePointer(270);
  const settings: PointerSettings = {
    dragMode: 'cursor',
    cursorSensitivity: 1,
    scrollSensitivity: 'normal',
    ...chosen,
  };
  const vibrate = jest.fn();
  const pointer = new RemotePointer({
    viewport,
    send: (input) => sent.push(written(input)),
    vibrate,
    settings: () => settings,
    isPhone: () => isPhone,
  });
  const gestures = new TouchGestures(pointer);
  const touch = (...fingers: [x: number, y: number][]) =>
    gestures.update(fingers.map(([x, y], id): Finger => ({ id, x, y })));
  const wait = (milliseconds: number) => jest.advanceTimersByTime(milliseconds);
  const tap = () => {
    touch([100, 100]);
    wait(50);
    touch();
  };
  return { sent, viewport, pointer, gestures, vibrate, touch, wait, tap };
}

function written(input: HidInput): string {
  switch (input.kind) {
    case 'mouse_move':
      return `to ${input.x},${input.y}`;
    case 'mouse_down':
    case 'mouse_up':
      return `${input.button} ${input.kind === 'mouse_down' ? 'down' : 'up'}`;
    case 'mouse_wheel':
      return `wheel ${input.delta}`;
    default:
      throw new Error(`not a pointer event: ${input.kind}`);
  }
}

const BARE_HANDS = { hardwareMouse: false, annotating: false, toolsOnly: false };
const MIDDLE = 'to 960,540';
const CLICK = [MIDDLE, 'Left down', 'Left up'];

describe('one finger', () => {
  test('a tap clicks where the pointer is, and a long press clicks right', () => {
    const { sent, tap, touch, wait, vibrate } = picture();
    tap();
    expect(sent.splice(0)).toEqual(CLICK);
    expect(vibrate).toHaveBeenCalledTimes(1);
    wait(400);
    touch([10, 10]);
    wait(500);
    touch([80, 80]);
    touch();
    expect(sent).toEqual([MIDDLE, 'Right down', 'Right up']);
  });

  test('a touch too long for a tap and too short for a press does nothing', () => {
    const { sent, touch, wait } = picture();
    touch([10, 10]);
    wait(300);
    touch();
    expect(sent).toEqual([]);
  });

  test.each([
    ['has slowly set off after half a second may still drag', 104, ['to 980,540']],
    ['only trembles presses long', 102, [MIDDLE, 'Right down', 'Right up']],
    ['has set off and rests again presses long', 104, [MIDDLE, 'Right down', 'Right up'], 250],
  ])('that %s', (_what, x, expected, rest = 200) => {
    const { sent, touch, wait } = picture();
    touch([100, 100]);
    wait(350);
    touch([x, 100]);
    wait(150 + rest);
    touch([108, 100]);
    touch([118, 100]);
    touch();
    expect(sent).toEqual(expected);
  });

  test('that has settled a little presses long, also when it lifts soon after half a second', () => {
    const { sent, touch, wait } = picture();
    touch([100, 100]);
    touch([104, 100]);
    wait(600);
    touch();
    wait(1000);
    expect(sent).toEqual([MIDDLE, 'Right down', 'Right up']);
  });

  test('moves the pointer by its travel, from where it began to drag, up to the edge', () => {
    const { sent, touch, wait } = picture();
    touch([100, 100]);
    touch([104, 100]);
    touch([110, 100]);
    expect(sent).toEqual([]);
    touch([120, 90]);
    wait(16);
    touch([900, 90]);
    touch();
    expect(sent).toEqual(['to 980,520', 'to 1919,520']);
  });

  test('the travel between two messages is never lost', () => {
    const { sent, touch, wait } = picture({ cursorSensitivity: 0.5 });
    touch([0, 0]);
    touch([10, 0]);
    for (let x = 11; x <= 30; x += 1) touch([x, 0]);
    expect(sent).toEqual(['to 961,540']);
    wait(16);
    expect(sent).toEqual(['to 961,540', 'to 980,540']);
    touch([40, 0]);
    touch();
    expect(sent.at(-1)).toBe('to 990,540');
  });

  test('at zoom 2 the pointer goes half as far', () => {
    const { sent, viewport, touch } = picture();
    viewport.applyZoom({ scale: 2, tx: -480, ty: -270 });
    touch([0, 0]);
    touch([10, 0]);
    touch([110, 0]);
    expect(sent).toEqual(['to 1060,540']);
  });

  test('in drag mode the button is down for the whole drag', () => {
    const { sent, touch, tap } = picture({ dragMode: 'drag' });
    touch([0, 0]);
    touch([10, 0]);
    touch([20, 0]);
    touch();
    expect(sent.splice(0)).toEqual([MIDDLE, 'Left down', 'to 980,540', 'Left up']);
    tap();
    expect(sent).toEqual(['to 980,540', 'Left down', 'Left up']);
  });

  test.each([
    ['ends a drag and its button', 20, [MIDDLE, 'Left down', 'to 980,540', 'Left up']],
    ['that lands while the first one sets off presses nothing', 14, []],
  ])('a second finger %s', (_what, x, expected) => {
    const { sent, touch } = picture({ dragMode: 'drag' });
    touch([0, 0]);
    touch([10, 0]);
    touch([x, 0]);
    touch([x, 0], [50, 50]);
    expect(sent).toEqual(expected);
  });

  test('in drag mode the smallest drag counts', () => {
    const { sent, touch } = picture({ dragMode: 'drag' });
    touch([0, 0]);
    touch([10, 0]);
    touch([12, 0]);
    touch();
    expect(sent).toEqual([MIDDLE, 'Left down', 'to 964,540', 'Left up']);
  });

  test('before the first frame nothing is sent', () => {
    const { sent, tap, touch, wait } = picture({ frame: false, dragMode: 'drag' });
    tap();
    touch([0, 0]);
    touch([10, 0]);
    touch([90, 0]);
    touch();
    touch([0, 0]);
    wait(600);
    touch();
    touch([0, 0], [50, 0]);
    touch([0, 90], [50, 90]);
    touch();
    expect(sent).toEqual([]);
  });
});

describe('a tap, then a touch', () => {
  test.each([
    ['held still presses, drags and releases', 300, 140, ['Left down', 'to 980,540', 'Left up']],
    ['that comes too late only moves', 301, 140, ['to 980,540']],
    ['that moves too soon only moves', 100, 139, ['to 980,540']],
  ])('%s', (_what, pause, rest, expected) => {
    const { sent, tap, touch, wait } = picture();
    tap();
    sent.splice(0);
    wait(pause);
    touch([0, 0]);
    wait(rest);
    touch([10, 0]);
    touch([20, 0]);
    touch();
    expect(sent.filter((message) => message !== MIDDLE)).toEqual(expected);
  });

  test('that is short clicks again', () => {
    const { sent, tap, wait } = picture();
    tap();
    wait(100);
    tap();
    expect(sent).toEqual([...CLICK, ...CLICK]);
  });

  test('that held the button is no click, and no right click however long it rests', () => {
    const { sent, tap, touch, wait } = picture();
    tap();
    sent.splice(0);
    touch([0, 0]);
    wait(200);
    touch();
    expect(sent.splice(0)).toEqual([MIDDLE, 'Left down', 'Left up']);
    tap();
    sent.splice(0);
    touch([0, 0]);
    wait(900);
    touch([10, 0]);
    touch([20, 0]);
    touch();
    expect(sent).toEqual([MIDDLE, 'Left down', 'to 980,540', 'Left up']);
  });
});

describe('two fingers', () => {
  const pair = (x: number, y: number, apart = 100): [number, number][] => [
    [x, y],
    [x + apart, y],
  ];

  test.each([
    ['400 points down', 'normal', 400, [MIDDLE, 'wheel -1200']],
    ['60 points down', 'normal', 60, [MIDDLE, 'wheel -240']],
    ['60 points up', 'slow', -60, [MIDDLE, 'wheel 120']],
    ['less than a notch', 'fast', 15, []],
  ] as const)('scroll: %s, %s', (_what, scrollSensitivity, distance, expected) => {
    const { sent, viewport, touch } = picture({ scrollSensitivity });
    touch(...pair(100, 450));
    touch(...pair(100, 450 + distance));
    touch();
    expect(sent).toEqual(expected);
    expect(viewport.zoom.get()).toBe(NO_ZOOM);
  });

  test('scrolling leaves in few messages, and the last travel with the fingers', () => {
    const { sent, touch, wait } = picture();
    touch(...pair(100, 0));
    for (const y of [30, 60, 90]) touch(...pair(100, y));
    expect(sent.splice(0)).toEqual([MIDDLE, 'wheel -120']);
    wait(33);
    touch(...pair(100, 120));
    touch();
    expect(sent).toEqual([MIDDLE, 'wheel -240', MIDDLE, 'wheel -120']);
  });

  test.each([
    ['come closer on their way, and part again', 28, [93, 93, 104], -360, 1],
    ['part a little on their way', 28, [104, 112, 112], -360, 1],
    ['close well on their way, and part again', 56, [80, 65, 104], -720, 1],
    ['scroll, and then part plainly', 28, [100, 130, 195], -240, 1.95],
    ['go a little way before they part', 4, [100, 100, 115, 200], 0, 2],
  ])('as hands have them: they %s', (_what, step, distances, wheel, scale) => {
    const { sent, viewport, touch, wait } = picture();
    touch(...pair(200, 100));
    distances.forEach((apart, index) => {
      touch(...pair(250 - apart / 2, 100 + (index + 1) * step, apart));
      wait(33);
    });
    touch();
    const turns = sent.flatMap((message) => message.match(/(?<=^wheel ).*/) ?? []);
    expect(turns.reduce((sum, delta) => sum + Number(delta), 0)).toBe(wheel);
    expect(viewport.zoom.get().scale).toBeCloseTo(scale);
  });

  test('on a zoomed picture they move it and send nothing', () => {
    const { sent, viewport, touch } = picture();
    viewport.applyZoom({ scale: 1.5, tx: 0, ty: -200 });
    touch(...pair(100, 0));
    touch(...pair(100, 50));
    touch(...pair(60, 100));
    touch();
    expect(sent).toEqual([]);
    expect(viewport.zoom.get()).toEqual({ scale: 1.5, tx: -40, ty: -100 });
  });

  test.each([
    ['the first 4 % do nothing', [103, 100], 1],
    ['a pinch zooms from where it engaged', [103, 206], 2],
    ['a small one snaps back', [200, 104], 1],
    ['nothing grows beyond 4', [200, 900], 4],
  ])('pinch: %s', (_what, distances, scale) => {
    const { viewport, touch } = picture();
    touch(...pair(100, 100));
    for (const apart of distances) touch(...pair(100, 100, apart));
    touch();
    expect(viewport.zoom.get().scale).toBeCloseTo(scale);
  });

  test('fingers that have made the picture whole leave it so, however they tremble, and scroll it at once', () => {
    const { sent, viewport, touch } = picture();
    viewport.applyZoom({ scale: 2, tx: -480, ty: -270 });
    for (const apart of [200, 150, 80, 87]) touch(...pair(100, 100, apart));
    touch();
    expect(viewport.zoom.get()).toEqual(NO_ZOOM);
    touch(...pair(100, 100));
    touch(...pair(100, 128));
    touch();
    expect(sent).toEqual([MIDDLE, 'wheel -120']);
  });

  test('what lies between the fingers follows them', () => {
    const { viewport, touch } = picture();
    viewport.applyZoom({ scale: 2, tx: -400, ty: -200 });
    const under = (x: number, y: number) => {
      const { scale, tx, ty } = viewport.zoom.get();
      return [(x - tx) / scale, (y - ty) / scale];
    };
    const held = under(150, 100);
    touch(...pair(100, 100));
    touch(...pair(180, 130, 150));
    expect(under(255, 130)).toEqual(held);
  });

  test('one finger left over means nothing; two may begin again', () => {
    const { sent, touch, wait } = picture();
    touch(...pair(100, 0));
    touch([100, 0]);
    touch([200, 200]);
    touch(...pair(100, 0));
    wait(33);
    touch(...pair(100, 28));
    touch();
    expect(sent).toEqual([MIDDLE, 'wheel -120']);
  });
});

describe('a tap presses where the pointer shows', () => {
  type Picture = ReturnType<typeof picture>;

  test.each<[what: string, happen: (now: Picture) => void]>([
    ['at the very start', () => undefined],
    ['after the corner was magnified', (now) => pinchIntoCorner(now)],
    [
      'after the magnified picture was moved away',
      (now) => {
        now.viewport.applyZoom({ scale: 4, tx: -1440, ty: -810 });
        for (const x of [100, 500, 900]) now.touch([x, 100], [x + 50, 100]);
        now.touch();
      },
    ],
    [
      'on another, smaller display, magnified as it is',
      (now) => {
        pinchIntoCorner(now);
        now.viewport.setFrame(800, 1280);
      },
    ],
    [
      'on a picture that fills the screen, dragged beyond what shows of it',
      (now) => {
        now.viewport.setFit('cover');
        now.viewport.setView({ width: 400, height: 800 });
        now.touch([0, 0]);
        now.touch([10, 0]);
        now.touch([390, 0]);
        now.touch();
      },
    ],
  ])('%s', (_what, happen) => {
    const now = picture();
    happen(now);
    const { sent, viewport, pointer, touch, wait, tap } = now;
    const { rect } = viewport;
    if (!rect) throw new Error('There is no picture');
    const { tx: x, ty: y } = pointer.spot.get();
    const isInside = x >= 0 && x <= rect.view.width && y >= 0 && y <= rect.view.height;
    expect(isInside).toBe(true);
    const under = viewPointToHost({ x, y }, rect, viewport.zoom.get());
    wait(1000);
    sent.splice(0);
    tap();
    expect(sent[0]).toBe(`to ${Math.round(under.x)},${Math.round(under.y)}`);

    const zoom = viewport.zoom.get();
    wait(1000);
    touch([0, 0]);
    touch([8, 0]);
    touch([7, 0]);
    touch();
    expect(Math.abs(viewport.zoom.get().tx - zoom.tx)).toBeLessThan(2);
  });

  const pinchIntoCorner = ({ touch }: Picture) => {
    touch([0, 0], [50, 0]);
    touch([0, 0], [200, 0]);
    touch();
  };
});

test.each([
  ['a phone', 'drag', MIDDLE],
  ['a phone', 'cursor', MIDDLE],
  ['a computer', 'drag', 'to 960,740'],
] as const)('on %s, in "%s", the next swipe begins at %s', (host, dragMode, next) => {
  const { sent, touch, tap, wait } = picture({ isPhone: host === 'a phone', dragMode });
  if (dragMode === 'cursor') tap();
  touch([0, 0]);
  wait(200);
  touch([0, 10]);
  touch([0, 110]);
  touch();
  expect(sent.slice(-2)).toEqual(['to 960,740', 'Left up']);
  sent.splice(0);
  wait(1000);
  tap();
  expect(sent[0]).toBe(next);
});

describe('a real mouse', () => {
  test('points at the picture itself', () => {
    const { sent, pointer } = picture();
    pointer.onMouse({ type: 'move', x: 100.2, y: 50 });
    pointer.onMouse({ type: 'button', button: 'Left', pressed: true });
    pointer.onMouse({ type: 'button', button: 'Left', pressed: false });
    for (const scroll of [1, -0.5, 0.001]) pointer.onMouse({ type: 'wheel', scroll });
    expect(sent).toEqual([
      'to 200,100',
      'to 200,100',
      'Left down',
      'Left up',
      'wheel 120',
      'wheel -60',
    ]);
  });

  test('sends its buttons even before the first frame, but no place', () => {
    const { sent, pointer } = picture({ frame: false });
    pointer.onMouse({ type: 'move', x: 5, y: 5 });
    pointer.onMouse({ type: 'button', button: 'Right', pressed: true });
    expect(sent).toEqual(['Right down']);
  });

  test('takes over from a finger that drags; two fingers still zoom', () => {
    const { sent, pointer, gestures, viewport, touch, tap } = picture({ dragMode: 'drag' });
    touch([0, 0]);
    touch([10, 0]);
    touch([20, 0]);
    pointer.release();
    gestures.allow(allowedGestures({ ...BARE_HANDS, hardwareMouse: true }));
    touch();
    tap();
    expect(sent).toEqual([MIDDLE, 'Left down', 'to 980,540', 'Left up']);
    touch([0, 0], [100, 0]);
    touch([0, 0], [200, 0]);
    expect(viewport.zoom.get().scale).toBe(2);
    gestures.allow(allowedGestures({ ...BARE_HANDS, annotating: true }));
    touch([0, 0], [400, 0]);
    expect(viewport.zoom.get().scale).toBe(2);
  });
});

test('on a magnified picture the pointer keeps off the bar that covers its foot', () => {
  const { viewport, pointer, touch } = picture();
  viewport.setCovered({ head: 0, foot: 200 });
  touch([400, 100], [500, 100]);
  touch([350, 100], [550, 100]);
  expect(pointer.spot.get().ty).toBe(440);
  touch();
  expect(pointer.spot.get().ty).toBe(340);
  touch([400, 100]);
  touch([400, 110]);
  touch([400, 140]);
  touch();
  expect(pointer.spot.get().ty).toBe(340);
});

describe('where no pointer shows', () => {
  const MAGNIFIED = { scale: 3, tx: -900, ty: -500 };

  test.each([
    ['after a tap', 'cursor'],
    ['where it would hold the button down', 'drag'],
  ] as const)(
    'one finger moves a magnified picture, however long it rests first, %s',
    (_what, dragMode) => {
      const { sent, viewport, vibrate, tap, touch, wait } = picture({
        hasMark: false,
        isPhone: true,
        dragMode,
      });
      viewport.applyZoom(MAGNIFIED);
      tap();
      sent.length = 0;
      touch([100, 100]);
      wait(900);
      // Beyond the picture's left edge there is nothing to see, and the way back begins at once.
      for (const x of [110, 400, 1500, 1300]) touch([x, 100]);
      touch();
      expect(viewport.zoom.get()).toEqual({ scale: 3, tx: -200, ty: -500 });
      expect(sent).toEqual([]);
      expect(vibrate).not.toHaveBeenCalled();
    },
  );

  test('a finger on a whole picture means to do something there', () => {
    const { sent, touch } = picture({ hasMark: false });
    for (const x of [0, 10, 60]) touch([x, 0]);
    touch();
    expect(sent).toEqual(['to 1060,540']);
  });

  test.each([
    ['a window is moved to the end, though a weak line hides the pointer', 270, null, -900],
    ['a picture is, though the pointer comes', null, 270, -870],
  ])('%s', (_what, atFirst, then, tx) => {
    const { sent, viewport, touch } = picture({ dragMode: 'drag' });
    viewport.applyZoom(MAGNIFIED);
    viewport.notePointer(atFirst);
    for (const x of [100, 110, 120]) touch([x, 100]);
    viewport.notePointer(then);
    for (const x of [130, 140]) touch([x, 100]);
    expect(viewport.zoom.get().tx).toBe(tx);
    const buttons = sent.filter((message) => !message.startsWith('to '));
    expect(buttons).toEqual(atFirst === null ? [] : ['Left down']);
  });
});

test('on a phone that is turned, the pointer keeps its share of the screen', () => {
  const { sent, viewport, tap } = picture({ isPhone: true });
  viewport.setFrame(1080, 1920);
  tap();
  expect(sent[0]).toBe('to 540,960');
});

test('after a swipe during which a phone was turned, the next one begins where it lies now', () => {
  const { sent, viewport, touch, tap } = picture({ isPhone: true, dragMode: 'drag' });
  touch([0, 0]);
  touch([10, 0]);
  touch([90, 0]);
  viewport.setFrame(1080, 1920);
  touch();
  tap();
  expect(sent.slice(-3)).toEqual(['to 540,960', 'Left down', 'Left up']);
});

test('a click stays on a screen that has become smaller', () => {
  const { sent, viewport, tap } = picture();
  tap();
  viewport.setFrame(800, 600);
  jest.advanceTimersByTime(1000);
  tap();
  expect(sent).toEqual([...CLICK, 'to 799,540', 'Left down', 'Left up']);
});
