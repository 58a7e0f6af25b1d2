// What can be drawn over the remote picture, whatever draws it.
import type { ZoomSource } from './zoom';

export type DrawnShape = {
  /** As an SVG path, in view points of the unzoomed picture. */
  outline: string;
  color: string;
  opacity: number;
  /** Of its line; a shape without one is filled. */
  thickness?: number;
};

/** Asked for its shapes at most once a display frame; one that hasn't changed is the same object. */
type Drawing = {
  shapes: () => readonly DrawnShape[];
  subscribe: (listener: () => void) => () => void;
};

export type DrawingCanvasProps = { drawing: Drawing; zoom: ZoomSource };

/** Paints with the next display frame after each change, and once at the start. */
export function followDrawing({ drawing, zoom }: DrawingCanvasProps, paint: () => void) {
  let frame: number | null = null;
  const ask = () => {
    frame ??= requestAnimationFrame(() => {
      frame = null;
      paint();
    });
  };
  const ends = [drawing.subscribe(ask), zoom.subscribe(ask)];
  ask();
  const stop = () => {
    for (const end of ends) end();
    if (frame !== null) cancelAnimationFrame(frame);
  };
  return { ask, stop };
}
