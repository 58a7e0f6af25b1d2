import type { AnnotationMessage } from '#/webrtc/channels/annotations';
import { Viewport } from '../geometry/Viewport';
import { DrawingBoard } from './DrawingBoard';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** A picture of 1000 × 500 in the middle of a view of 1000 × 1000. */
function board() {
  const viewport = new Viewport();
  viewport.setView({ width: 1000, height: 1000 });
  viewport.setFrame(2000, 1000);
  const sent: AnnotationMessage[] = [];
  const made = new DrawingBoard({
    viewerId: 'me',
    viewport,
    send: (message) => sent.push(message),
  });
  const colors = () => made.shapes().map(({ color }) => color);
  return { board: made, viewport, sent, colors };
}

const finger = (x: number, y: number, id = 1) => ({ id, x, y });

const drawn = (viewerId: string, change: Partial<AnnotationMessage> = {}): AnnotationMessage => ({
  type: 'annotation',
  kind: 'circle',
  id: `circle of ${viewerId}`,
  points: [
    { x: 0.1, y: 0.2 },
    { x: 0.3, y: 0.6 },
  ],
  color: '#000001',
  viewerId,
  ts: Date.now(),
  ...change,
});

test('a stroke lies under the finger at every zoom, and keeps its place on the picture', () => {
  const { board: made, viewport, sent } = board();
  viewport.applyZoom({ scale: 2, tx: -500, ty: -500 });
  made.touch([finger(500, 500)]);
  made.touch([finger(700, 500)]);
  made.touch([]);
  expect(sent.at(-1)?.points).toEqual([
    { x: 0.5, y: 0.5 },
    { x: 0.6, y: 0.5 },
  ]);
  // Unzoomed points: the canvas zooms them with the picture.
  expect(made.shapes()[0]?.outline).toMatch(/^M500 500L600 500M/);

  viewport.setView({ width: 500, height: 500 });
  expect(made.shapes()[0]?.outline).toMatch(/^M250 250L300 250M/);
});

test('the first finger draws, and no other until all have gone', () => {
  const { board: made, sent } = board();
  made.touch([finger(100, 500)]);
  made.touch([finger(100, 500), finger(900, 500, 2)]);
  made.touch([finger(900, 500, 2)]);
  made.touch([finger(800, 500, 2)]);
  expect(new Set(sent.map(({ id }) => id)).size).toBe(1);
  expect(sent.at(-1)?.points).toEqual([{ x: 0.1, y: 0.5 }]);
  made.touch([]);
  made.touch([finger(800, 500, 3)]);
  expect(sent.at(-1)?.points).toEqual([{ x: 0.8, y: 0.5 }]);
});

test('a drawing shows on its own display only, also after a reconnection', () => {
  const { board: made, colors } = board();
  // It may come before the displays are known.
  made.apply(drawn('early'));
  made.showDisplay(1);
  made.apply(drawn('other', { color: '#000002' }));
  expect(colors()).toEqual(['#000001', '#000002']);
  made.showDisplay(2);
  expect(colors()).toEqual(['#000001']);

  made.reset();
  made.apply(drawn('other', { color: '#000002' }));
  expect([colors(), made.isEmpty.get()]).toEqual([[], true]);
  made.showDisplay(1);
  expect(colors()).toEqual(['#000002']);
  made.apply(drawn('other', { kind: 'clear' }));
  expect(colors()).toEqual([]);
});

test('clearing takes one viewer’s drawings only, and a laser fades by itself', () => {
  const { board: made, sent, colors } = board();
  made.apply(drawn('me'));
  made.apply(drawn('other', { color: '#000002' }));
  made.apply(drawn('other', { kind: 'laser', color: '#000003', points: [{ x: 0, y: 0 }] }));
  expect(colors()).toEqual(['#000001', '#000002', '#000003', '#000003']);

  made.clear();
  expect(sent.map(({ kind, viewerId }) => [kind, viewerId])).toEqual([['clear', 'me']]);
  const redrawn = jest.fn();
  made.subscribe(redrawn);
  jest.advanceTimersByTime(600);
  expect(made.shapes().map(({ opacity }) => opacity)).toEqual([1, 0.125, 0.5]);
  jest.advanceTimersByTime(700);
  expect(colors()).toEqual(['#000002']);

  // Nothing is left that would have to be drawn again and again.
  redrawn.mockClear();
  jest.advanceTimersByTime(1000);
  expect(redrawn).not.toHaveBeenCalled();

  made.apply(drawn('other', { kind: 'clear' }));
  expect([colors(), made.isEmpty.get()]).toEqual([[], true]);
});
