// From a point of the view to the same place on the remote screen, and back.
import { clamp01 } from '#/webrtc/channels/annotations';
import type { Point, RenderedRect } from './pictureRect';
import { NO_ZOOM, type ZoomState } from './zoom';

/** The remote pixel under a point of the view; beside the picture, the nearest one. Not rounded. */
export function viewPointToHost(point: Point, rect: RenderedRect, zoom: ZoomState): Point {
  const { x, y } = shareOfPicture(point, rect, zoom);
  const { w, h } = rect.frame;
  return {
    x: Math.min(w - 1, Math.max(0, x * w)),
    y: Math.min(h - 1, Math.max(0, y * h)),
  };
}

/** Where a remote pixel shows, which may be out of sight. */
export function hostToViewPoint({ x, y }: Point, rect: RenderedRect, zoom: ZoomState): Point {
  const place = normToBasePx({ x: x / rect.frame.w, y: y / rect.frame.h }, rect);
  return { x: zoom.scale * place.x + zoom.tx, y: zoom.scale * place.y + zoom.ty };
}

/** How far the remote pointer goes for a finger's travel. */
export function viewTravelToHost(travel: Point, rect: RenderedRect, zoom: ZoomState): Point {
  const scale = zoom.scale || 1;
  return {
    x: ((travel.x / rect.renderedW) * rect.frame.w) / scale,
    y: ((travel.y / rect.renderedH) * rect.frame.h) / scale,
  };
}

/** The nearest place that can be brought into sight: a picture that fills its area is cut off at two sides. */
export function clampToPicture({ x, y }: Point, rect: RenderedRect): Point {
  const { width, height } = rect.view;
  const first = viewPointToHost({ x: 0, y: 0 }, rect, NO_ZOOM);
  const last = viewPointToHost({ x: width, y: height }, rect, NO_ZOOM);
  return {
    x: Math.min(last.x, Math.max(first.x, x)),
    y: Math.min(last.y, Math.max(first.y, y)),
  };
}

/** A touch as fractions 0 to 1 of the shared screen, as drawings travel. */
export function viewToNorm(point: Point, rect: RenderedRect, zoom: ZoomState): Point {
  const { x, y } = shareOfPicture(point, rect, zoom);
  return { x: clamp01(x), y: clamp01(y) };
}

/** Where such a fraction lies in the view while nothing is zoomed. */
export function normToBasePx({ x, y }: Point, rect: RenderedRect): Point {
  return {
    x: rect.offsetX + clamp01(x) * rect.renderedW,
    y: rect.offsetY + clamp01(y) * rect.renderedH,
  };
}

function shareOfPicture({ x, y }: Point, rect: RenderedRect, zoom: ZoomState): Point {
  const scale = zoom.scale || 1;
  return {
    x: ((x - zoom.tx) / scale - rect.offsetX) / rect.renderedW,
    y: ((y - zoom.ty) / scale - rect.offsetY) / rect.renderedH,
  };
}
