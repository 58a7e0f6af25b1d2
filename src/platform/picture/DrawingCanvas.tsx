// Shows a drawing over its parent, sharp at every zoom; no change of it draws the screen again.
import {
  PaintStyle,
  type SkCanvas,
  Skia,
  SkiaPictureView,
  type SkPath,
  StrokeCap,
  StrokeJoin,
} from '@shopify/react-native-skia';
import { useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { type DrawingCanvasProps, type DrawnShape, followDrawing } from './drawing';
import { paintView } from './paintView';

/**
 * React renders just an empty view; the effect does the drawing. `followDrawing` tells it when to
 * paint, and `paintView` gets the view, the zoom and `drawShapes`, which goes through the shapes
 * in order, later ones on top. The path cache and the one paint last until `drawing` or `zoom` is
 * replaced.
 */
export function DrawingCanvas({ drawing, zoom }: DrawingCanvasProps) {
  const view = useRef<SkiaPictureView>(null);
  useEffect(() => {
    const paths = new WeakMap<DrawnShape, SkPath>();
    const pathOf = (shape: DrawnShape) => {
      // An outline that can't be parsed gives null, which isn't kept; the loop below skips such a
      // shape.
      const path = paths.get(shape) ?? Skia.Path.MakeFromSVGString(shape.outline);
      if (path) paths.set(shape, path);
      return path;
    };
    const paint = Skia.Paint();
    paint.setAntiAlias(true);
    paint.setStrokeCap(StrokeCap.Round);
    paint.setStrokeJoin(StrokeJoin.Round);

    const drawShapes = (canvas: SkCanvas) => {
      for (const shape of drawing.shapes()) {
        const path = pathOf(shape);
        if (!path) continue;
        paint.setColor(Skia.Color(shape.color));
        // Setting a colour sets its alpha too, so the opacity has to come after it.
        paint.setAlphaf(shape.opacity);
        paint.setStyle(shape.thickness ? PaintStyle.Stroke : PaintStyle.Fill);
        paint.setStrokeWidth(shape.thickness ?? 0);
        canvas.drawPath(path, paint);
      }
    };
    return followDrawing({ drawing, zoom }, () => paintView(view.current, zoom, drawShapes)).stop;
  }, [drawing, zoom]);

  return <SkiaPictureView ref={view} pointerEvents="none" style={StyleSheet.absoluteFill} />;
}
