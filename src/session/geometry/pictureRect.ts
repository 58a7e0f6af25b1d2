// Where the remote picture lies inside its area on the screen, before any zoom.
import type { AppSettings } from '#/settings/settingsRecord';

/** A place or a distance in view points. */
export type Point = { x: number; y: number };
/** The area that the picture has, in view points. */
export type ViewSize = { width: number; height: number };
/** The remote screen, in its own pixels. */
export type FrameSize = { w: number; h: number };
export type PictureFit = AppSettings['videoFit'];

/** The whole drawn frame. Under "cover" it is larger than the view, and its offsets are negative. */
export type RenderedRect = {
  view: ViewSize;
  frame: FrameSize;
  renderedW: number;
  renderedH: number;
  offsetX: number;
  offsetY: number;
};

export function computeRenderedRect(
  view: ViewSize | null,
  frame: FrameSize | null,
  fit: PictureFit,
): RenderedRect | null {
  if (!view || !frame || !isReal(view.width, view.height) || !isReal(frame.w, frame.h)) return null;
  const aspect = frame.w / frame.h;
  const isWider = aspect >= view.width / view.height;
  const fillsWidth = fit === 'cover' ? !isWider : isWider;
  const renderedW = fillsWidth ? view.width : view.height * aspect;
  const renderedH = fillsWidth ? view.width / aspect : view.height;
  return {
    view,
    frame,
    renderedW,
    renderedH,
    offsetX: (view.width - renderedW) / 2,
    offsetY: (view.height - renderedH) / 2,
  };
}

/** The part of the view that shows picture: what zoom and pan keep in place. */
export function contentRect(
  view: ViewSize | null,
  frame: FrameSize | null,
  fit: PictureFit,
): (Point & ViewSize) | null {
  if (!view || !isReal(view.width, view.height)) return null;
  const drawn = fit === 'contain' ? computeRenderedRect(view, frame, fit) : null;
  if (!drawn) return { x: 0, y: 0, width: view.width, height: view.height };
  return {
    x: drawn.offsetX,
    y: drawn.offsetY,
    width: drawn.renderedW,
    height: drawn.renderedH,
  };
}

/** A size that a picture can have. Layouts begin at 0, and a frame may claim anything. */
export function isReal(width: number, height: number): boolean {
  return width > 0 && height > 0 && Number.isFinite(width * height);
}
