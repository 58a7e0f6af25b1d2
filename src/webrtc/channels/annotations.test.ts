import { AnnotationStore, annotationOpacity } from './AnnotationStore';
import { type AnnotationMessage, makeAnnotationId, parseAnnotationMessage } from './annotations';

const NOW = 1_000_000;

const arrow: AnnotationMessage = {
  type: 'annotation',
  kind: 'arrow',
  id: 'a',
  points: [{ x: 0, y: 1 }],
  color: '#0a84ff',
  viewerId: 'ana',
  ts: 5,
};

describe('an arriving annotation', () => {
  test.each<[what: string, sent: object, read: Partial<AnnotationMessage>]>([
    ['keeps its fields only', { extra: 1 }, {}],
    ['keeps a short colour', { color: '#FFF' }, { color: '#FFF' }],
    ['has a colour by default', { color: '#abcd' }, { color: '#ff3b30' }],
    ['has a time by default', { ts: '5' }, { ts: NOW }],
    ['counts a laser from its arrival', { kind: 'laser' }, { kind: 'laser', ts: NOW }],
    ['has no points by default', { points: 'none' }, { points: [] }],
    [
      'keeps its points on the screen',
      { points: [null, { x: -0.5, y: 2 }, 7, { x: '1', y: 0.5 }] },
      {
        points: [
          { x: 0, y: 1 },
          { x: 0, y: 0.5 },
        ],
      },
    ],
    [
      'has a longest length',
      { points: [null, ...Array(600).fill({ x: 0, y: 0 })] },
      { points: Array(512).fill({ x: 0, y: 0 }) },
    ],
  ])('%s', (_what, sent, read) => {
    expect(parseAnnotationMessage({ ...arrow, ...sent }, NOW)).toEqual({ ...arrow, ...read });
  });

  test.each([
    { type: 'drawing' },
    { kind: 'square' },
    { id: 'a'.repeat(129) },
    { viewerId: '' },
    { viewerId: 5 },
  ])('is dropped with %j', (sent) => {
    expect(parseAnnotationMessage({ ...arrow, ...sent }, NOW)).toBeNull();
  });
});

test('annotation IDs differ', () => {
  const ids = Array.from({ length: 1000 }, makeAnnotationId);
  expect(new Set(ids).size).toBe(1000);
});

describe('the annotations on screen', () => {
  const laser = (viewerId: string, ts: number): AnnotationMessage => ({
    ...arrow,
    kind: 'laser',
    id: `laser:${viewerId}`,
    viewerId,
    ts,
  });
  const shown = (store: AnnotationStore) => store.active(NOW).map(({ id }) => id);

  test('a laser fades, one a viewer, and is never replayed', () => {
    const store = new AnnotationStore();
    store.apply(laser('ana', NOW - 1000));
    store.apply(laser('ana', NOW));
    store.apply(arrow);
    const [, point] = store.active(NOW);
    expect(store.active(NOW)).toHaveLength(2);
    expect([0, 600, 1200].map((age) => point && annotationOpacity(point, NOW + age))).toEqual([
      1, 0.5, 0,
    ]);
    expect(store.replaySnapshot(NOW)).toEqual([arrow]);
    expect(store.prune(NOW + 1199)).toBe(false);
    expect(store.prune(NOW + 1200)).toBe(true);
  });

  test('each viewer keeps 200 drawings; a growing stroke counts once', () => {
    const store = new AnnotationStore();
    for (const viewerId of ['ana', 'ben']) {
      for (let n = 0; n < 200; n += 1) store.apply({ ...arrow, viewerId, id: `${viewerId}${n}` });
    }
    store.apply({ ...arrow, id: 'ana0', color: '#ffffff' });
    expect(store.active(NOW)).toHaveLength(400);
    store.apply({ ...arrow, id: 'ana200' });
    expect(shown(store)).toEqual(expect.arrayContaining(['ana1', 'ana200', 'ben0']));
    expect(shown(store)).not.toContain('ana0');
    expect(store.active(NOW)).toHaveLength(400);
  });

  test.each(['arrow', 'laser'] as const)(
    'thousands of viewers with an %s each are too many',
    (kind) => {
      const store = new AnnotationStore();
      for (let n = 0; n < 3000; n += 1) {
        store.apply({ ...arrow, kind, ts: NOW, viewerId: `v${n}`, id: `a${n}` });
      }
      expect(shown(store)).toHaveLength(400);
      expect(shown(store)).toContain('a2999');
    },
  );

  test('the oldest comes first, whatever arrived first', () => {
    const store = new AnnotationStore();
    store.apply({ ...arrow, id: 'new', ts: 9 });
    store.apply({ ...arrow, id: 'old', ts: 1 });
    expect(shown(store)).toEqual(['old', 'new']);
  });

  test('a viewer clears only their own, laser included; "*" clears all', () => {
    const store = new AnnotationStore();
    const clear = (viewerId: string) => store.apply({ ...arrow, kind: 'clear', id: 'c', viewerId });
    for (const message of [arrow, laser('ana', NOW), { ...arrow, id: 'b', viewerId: 'ben' }]) {
      store.apply(message);
    }
    expect(clear('ana')).toBe(true);
    expect(shown(store)).toEqual(['b']);
    expect(clear('ana')).toBe(false);
    expect(clear('*')).toBe(true);
    expect(store.active(NOW)).toHaveLength(0);
  });
});
