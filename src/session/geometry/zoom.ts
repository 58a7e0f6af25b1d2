// How far the picture is magnified and moved, and the rules that keep it in place.
import {
  contentRect,
  type FrameSize,
  type PictureFit,
  type Point,
  type RenderedRect,
  type ViewSize,
} from './pictureRect';

const MIN_ZOOM_SCALE = 1;
const MAX_ZOOM_SCALE = 4;
/** Below this scale there is nothing to move. */
const REST_SCALE = 1.0001;
/** Above this scale the picture counts as zoomed: two fingers move it instead of scrolling. */
const PAN_ZOOM_THRESHOLD = 1.01;
/** A pinch that ends below this scale goes back to the whole picture. */
const SNAP_SCALE = 1.05;
/** A pinch begins once it has changed the fingers' distance by this share. */
const PINCH_DEADBAND = 0.04;
/** The free space kept around the pointer, as a share of the view. */
const FOLLOW_MARGIN = 0.2;

/** A point p of the unzoomed picture shows at scale × p + (tx, ty). */
export type ZoomState = { scale: number; tx: number; ty: number };

export const NO_ZOOM: ZoomState = { scale: 1, tx: 0, ty: 0 };

export function isZoomed({ scale }: ZoomState): boolean {
  return scale > PAN_ZOOM_THRESHOLD;
}

/** The nearest zoom to the wished one that leaves no gap which the picture could fill. */
export function clampZoomPan(
  wish: ZoomState & { view: ViewSize | null; remote: FrameSize | null; fit: PictureFit },
): ZoomState {
  const { view, remote, fit } = wish;
  const content = contentRect(view, remote, fit);
  if (!view || !content) return NO_ZOOM;
  const scale = Math.min(MAX_ZOOM_SCALE, Math.max(MIN_ZOOM_SCALE, wish.scale));
  if (scale <= REST_SCALE) return { scale, tx: 0, ty: 0 };
  return {
    scale,
    tx: clampAxis(wish.tx, scale, view.width, content.x, content.width),
    ty: clampAxis(wish.ty, scale, view.height, content.y, content.height),
  };
}

function clampAxis(
  wished: number,
  scale: number,
  view: number,
  offset: number,
  length: number,
): number {
  const nearEdges = -scale * offset;
  const farEdges = view - scale * (offset + length);
  const isCentred = farEdges > nearEdges;
  if (isCentred) return (view - scale * length) / 2 - scale * offset;
  return Math.min(nearEdges, Math.max(farEdges, wished));
}

/** The scale that a pinch leaves behind. */
export function snapPinchScale(scale: number): number {
  return scale < SNAP_SCALE ? MIN_ZOOM_SCALE : scale;
}

/** Two resting fingers never keep their distance quite: only a real pinch zooms. */
export function pinchDeadband(scale: number): 'ignore' | 'engage' {
  return Math.abs(scale - 1) < PINCH_DEADBAND ? 'ignore' : 'engage';
}

/** Magnifies about a point of the view, which stays where it is. */
export function zoomAround(zoom: ZoomState, factor: number, { x, y }: Point): ZoomState {
  const scale = Math.min(MAX_ZOOM_SCALE, Math.max(MIN_ZOOM_SCALE, zoom.scale * factor));
  const ratio = scale / zoom.scale;
  return {
    scale,
    tx: x * (1 - ratio) + ratio * zoom.tx,
    ty: y * (1 - ratio) + ratio * zoom.ty,
  };
}

/** Moves a zoomed picture just so far that the remote pointer is well inside the view. Where it was closer
 * to an edge already, it may stay so: the picture never jumps. */
export function followPointer(
  zoom: ZoomState,
  rect: RenderedRect,
  pointer: Point,
  /** Where it showed before. */
  from: Point | null,
  /** How much of the view's foot is covered. */
  covered: number,
): ZoomState {
  if (!isZoomed(zoom)) return zoom;
  const { view, frame, renderedW, renderedH, offsetX, offsetY } = rect;
  const x = zoom.scale * (offsetX + (pointer.x / frame.w) * renderedW);
  const y = zoom.scale * (offsetY + (pointer.y / frame.h) * renderedH);
  return {
    scale: zoom.scale,
    tx: followAxis(zoom.tx, x, wellInside(view.width), from?.x ?? view.width / 2),
    ty: followAxis(zoom.ty, y, wellInside(view.height, covered), from?.y ?? view.height / 2),
  };
}

type Span = { first: number; last: number };

/** Where along the view the pointer is free of its edges, and of what covers its end. */
export function wellInside(length: number, covered = 0): Span {
  const first = FOLLOW_MARGIN * length;
  return { first, last: Math.max(first, Math.min(length - first, length - covered)) };
}

export const into = ({ first, last }: Span, at: number) => Math.min(last, Math.max(first, at));

function followAxis(translation: number, magnified: number, inside: Span, from: number): number {
  const first = Math.min(from, inside.first) - magnified;
  const last = Math.max(from, inside.last) - magnified;
  return into({ first, last }, translation);
}
