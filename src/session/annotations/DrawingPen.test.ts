import type { AnnotationMessage } from '#/webrtc/channels/annotations';
import { DrawingPen } from './DrawingPen';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

function pen() {
  const shown: AnnotationMessage[] = [];
  const sent: AnnotationMessage[] = [];
  const made = new DrawingPen({
    viewerId: 'v-1',
    show: (message) => shown.push(message),
    send: (message) => sent.push(message),
  });
  /** Moves along the diagonal, a step each 10 ms. */
  const draw = (steps: number) => {
    made.start({ x: 0, y: 0 });
    for (let step = 1; step <= steps; step += 1) {
      jest.advanceTimersByTime(10);
      made.move({ x: step / 10, y: step / 10 });
    }
    made.end();
  };
  return { pen: made, shown, sent, draw };
}

test('an arrow keeps its two ends; every move shows here, few are sent, the last one is', () => {
  const { shown, sent, draw } = pen();
  draw(6);
  expect(sent.map(({ points }) => points.at(-1)?.x)).toEqual([0, 0.1, 0.6, 0.6]);
  expect(shown).toHaveLength(8);
  expect(new Set(shown.map(({ id }) => id)).size).toBe(1);
  expect(shown.at(-1)?.points).toEqual([
    { x: 0, y: 0 },
    { x: 0.6, y: 0.6 },
  ]);
});

test('a free stroke keeps all its points, a long one as several strokes', () => {
  const { pen: made, sent, draw } = pen();
  made.tool = 'freehand';
  draw(600);
  const strokes = new Map(sent.map(({ id, points }) => [id, points]));
  const [first, second] = [...strokes.values()];
  expect([strokes.size, first?.length, second?.length]).toEqual([2, 512, 90]);
  expect(second?.[0]).toEqual(first?.at(-1));
});

test('a laser is one point under one ID; the last message says where it stopped', () => {
  const { pen: made, shown, sent, draw } = pen();
  made.tool = 'laser';
  draw(7);
  expect(shown).toHaveLength(8);
  expect(sent.map(({ id, points }) => [id, points.length, points[0]?.x])).toEqual([
    ['laser:v-1', 1, 0],
    ['laser:v-1', 1, 0.1],
    ['laser:v-1', 1, 0.6],
    ['laser:v-1', 1, 0.7],
  ]);
});
