// Shows a drawing over its parent, sharp at every zoom; no change of it draws the screen again.
import { useEffect, useRef } from 'react';
import { type DrawingCanvasProps, type DrawnShape, followDrawing } from './drawing';

/**
 * Redraws the whole canvas from the shapes whenever `followDrawing` calls back. Changes of the
 * drawing or zoom and changes of the element's size all go through the same `ask`, so several
 * within one display frame cost one paint.
 */
export function DrawingCanvas({ drawing, zoom }: DrawingCanvasProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => {
    const element = canvas.current;
    const g = element?.getContext('2d');
    if (!element || !g) return;
    const paths = new WeakMap<DrawnShape, Path2D>();
    const pathOf = (shape: DrawnShape) => {
      const path = paths.get(shape) ?? new Path2D(shape.outline);
      paths.set(shape, path);
      return path;
    };

    const { ask, stop } = followDrawing({ drawing, zoom }, () => {
      const { scale, tx, ty } = zoom.get();
      const density = window.devicePixelRatio;
      // This wipes the pixels and also the transform and line styles, which is why they are set
      // again for each paint.
      g.reset();
      // From view points to device pixels: with density 2, scale 3 and tx 10, x = 5 lands on 2 * 3
      // * 5 + 2 * 10 = 50.
      g.setTransform(density * scale, 0, 0, density * scale, density * tx, density * ty);
      g.lineCap = 'round';
      g.lineJoin = 'round';
      for (const shape of drawing.shapes()) {
        g.globalAlpha = shape.opacity;
        g.strokeStyle = shape.color;
        g.fillStyle = shape.color;
        g.lineWidth = shape.thickness ?? 0;
        if (shape.thickness) g.stroke(pathOf(shape));
        else g.fill(pathOf(shape));
      }
    });
    const size = new ResizeObserver(() => {
      // Setting a canvas's size empties it, so a paint must follow. The observer also reports once
      // at the start, which gives the first size.
      element.width = element.clientWidth * window.devicePixelRatio;
      element.height = element.clientHeight * window.devicePixelRatio;
      ask();
    });
    size.observe(element);
    return () => {
      size.disconnect();
      stop();
    };
  }, [drawing, zoom]);

  return (
    <canvas
      ref={canvas}
      style={{
        position: 'absolute',
        inset: 0,
        width: '100%',
        height: '100%',
        pointerEvents: 'none',
      }}
    />
  );
}
