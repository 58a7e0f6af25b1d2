import { computeRenderedRect, contentRect, type Point } from './pictureRect';
import {
  hostToViewPoint,
  normToBasePx,
  viewPointToHost,
  viewToNorm,
  viewTravelToHost,
} from './pointMapping';
import { Viewport } from './Viewport';
import { clampZoomPan, NO_ZOOM, pinchDeadband, snapPinchScale, zoomAround } from './zoom';

const SQUARE = { width: 1000, height: 1000 };
const HD = { w: 1920, h: 1080 };

test.each([
  ['a wide frame is a band', SQUARE, HD, 'contain', [0, 218.75, 1000, 562.5]],
  ['a tall frame is a column', SQUARE, { w: 500, h: 1000 }, 'contain', [250, 0, 500, 1000]],
  ['the same shape fills the view', { width: 960, height: 540 }, HD, 'contain', [0, 0, 960, 540]],
  ['a filled view is all picture', SQUARE, HD, 'cover', [0, 0, 1000, 1000]],
  ['an unknown frame is the view', SQUARE, null, 'contain', [0, 0, 1000, 1000]],
  ['no view is nothing', { width: 0, height: 10 }, HD, 'contain', null],
] as const)('content: %s', (_what, view, frame, fit, expected) => {
  const rect = contentRect(view, frame, fit);
  expect(rect && [rect.x, rect.y, rect.width, rect.height]).toEqual(expected);
});

test.each([
  ['no view yet', { view: null, scale: 3, tx: 5, ty: 5 }, [1, 0, 0]],
  ['smaller than the whole', { scale: 0.5, tx: 9, ty: 9 }, [1, 0, 0]],
  ['too large', { scale: 7, tx: 0, ty: -1000 }, [4, 0, -1000]],
  ['almost at rest', { scale: 1.0001, tx: -1, ty: -1 }, [1.0001, 0, 0]],
  ['beyond the near edges', { scale: 2, tx: 50, ty: 0 }, [2, 0, -437.5]],
  ['beyond the far edges', { scale: 2, tx: -5000, ty: -5000 }, [2, -1000, -562.5]],
  ['lower than the view: centred', { scale: 1.5, tx: -10, ty: 400 }, [1.5, -10, -250]],
  ['filling the view', { fit: 'cover' as const, scale: 2, tx: 0, ty: 400 }, [2, 0, 0]],
])('clamp: %s', (_what, wish, expected) => {
  const zoom = clampZoomPan({ view: SQUARE, remote: HD, fit: 'contain', ...wish });
  expect([zoom.scale, zoom.tx + 0, zoom.ty + 0]).toEqual(expected);
});

test('a pinch has a dead band at its start and a snap at its end', () => {
  expect([0.97, 1.03, 1.05, 0.95].map(pinchDeadband)).toEqual([
    'ignore',
    'ignore',
    'engage',
    'engage',
  ]);
  expect([1.0499, 1.05].map(snapPinchScale)).toEqual([1, 1.05]);
});

test('what lies under the fingers stays there while it grows', () => {
  const grown = zoomAround({ scale: 2, tx: -100, ty: -50 }, 1.5, { x: 300, y: 250 });
  expect(grown).toEqual({ scale: 3, tx: -300, ty: -200 });
  expect(zoomAround({ scale: 4, tx: -10, ty: -20 }, 2, { x: 0, y: 0 })).toEqual({
    scale: 4,
    tx: -10,
    ty: -20,
  });
});

function rectOf(fit: 'contain' | 'cover') {
  const rect = computeRenderedRect(SQUARE, HD, fit);
  if (!rect) throw new Error('both sizes are known');
  return rect;
}

const rounded = ({ x, y }: Point) => [Math.round(x), Math.round(y)];

test.each([
  ['the middle', [500, 500], NO_ZOOM, 'contain', [960, 540]],
  ['the band above', [500, 100], NO_ZOOM, 'contain', [960, 0]],
  ['beyond the far corner', [1200, 990], NO_ZOOM, 'contain', [1919, 1079]],
  ['a zoomed picture', [500, 500], { scale: 2, tx: -500, ty: -500 }, 'contain', [960, 540]],
  ['a moved picture', [0, 500], { scale: 2, tx: -100, ty: -500 }, 'contain', [96, 540]],
  ['a cropped picture: what shows there', [0, 1000], NO_ZOOM, 'cover', [420, 1079]],
] as const)('a mouse over %s', (_what, [x, y], zoom, fit, expected) => {
  expect(rounded(viewPointToHost({ x, y }, rectOf(fit), zoom))).toEqual(expected);
});

test('a finger across the whole picture crosses the whole screen, or half of it at zoom 2', () => {
  const travel = { x: 1000, y: 562.5 };
  expect(rounded(viewTravelToHost(travel, rectOf('contain'), NO_ZOOM))).toEqual([1920, 1080]);
  const twice = { scale: 2, tx: 0, ty: 0 };
  expect(rounded(viewTravelToHost(travel, rectOf('contain'), twice))).toEqual([960, 540]);
});

test('a drawing keeps its place on the shared screen', () => {
  const rect = rectOf('contain');
  expect(viewToNorm({ x: 500, y: 100 }, rect, NO_ZOOM)).toEqual({ x: 0.5, y: 0 });
  const zoomed = viewToNorm({ x: 500, y: 500 }, rect, { scale: 2, tx: -500, ty: -437.5 });
  expect(zoomed.x).toBe(0.5);
  expect(zoomed.y).toBeCloseTo(0.4444, 3);
  expect(normToBasePx(zoomed, rect)).toEqual({ x: 500, y: 468.75 });
});

describe('the viewport', () => {
  function shown() {
    const viewport = new Viewport();
    viewport.setView(SQUARE);
    viewport.setFrame(HD.w, HD.h);
    return viewport;
  }

  test('clamps again when the view, the frame or the fit changes', () => {
    const viewport = shown();
    viewport.applyZoom({ scale: 2, tx: -1000, ty: -500 });
    viewport.setView({ width: 500, height: 1000 });
    expect(viewport.zoom.get()).toMatchObject({ scale: 2, tx: -500 });
    viewport.setFit('cover');
    viewport.applyZoom({ scale: 2, tx: 0, ty: -1000 });
    expect(viewport.zoom.get().ty).toBe(-1000);
    viewport.setFit('contain');
    expect(viewport.zoom.get().ty).toBeCloseTo(-500);
  });

  test('a keyboard that opens leaves a magnified detail in sight', () => {
    const viewport = new Viewport();
    viewport.setView({ width: 400, height: 800 });
    viewport.setFrame(HD.w, HD.h);
    viewport.applyZoom({ scale: 4, tx: 0, ty: 0 });
    const pointer = { x: 200, y: 150 };
    viewport.followCursor(pointer);
    const seenAt = () => {
      const { rect, zoom } = viewport;
      return rect && hostToViewPoint(pointer, rect, zoom.get());
    };
    const before = seenAt();
    viewport.setView({ width: 400, height: 360 });
    const share = (height: number) => (seenAt()?.y ?? Number.NaN) / height;
    expect(share(360)).toBeCloseTo((before?.y ?? Number.NaN) / 800);
    viewport.setView({ width: 400, height: 800 });
    expect(seenAt()).toEqual(before);
  });

  test('a frame that claims no size changes nothing', () => {
    const viewport = shown();
    viewport.setFrame(0, 0);
    viewport.setFrame(Number.NaN, 100);
    expect(viewport.frame.get()).toEqual(HD);
  });

  test('follows the pointer toward an edge, no further than the picture goes', () => {
    const viewport = shown();
    viewport.followCursor({ x: 1900, y: 540 });
    expect(viewport.zoom.get()).toEqual(NO_ZOOM);
    viewport.applyZoom({ scale: 2, tx: 0, ty: -500 });
    viewport.followCursor({ x: 960, y: 540 });
    expect(viewport.zoom.get().tx).toBe(-200);
    viewport.followCursor({ x: 1919, y: 540 });
    expect(viewport.zoom.get().tx).toBe(-1000);
  });
});
