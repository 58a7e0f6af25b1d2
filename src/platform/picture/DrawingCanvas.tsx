// Shows a drawing over its parent, sharp at every zoom; no change of it draws the screen again.
import {
  type ISkiaViewApi,
  PaintStyle,
  Skia,
  SkiaPictureView,
  type SkPath,
  type SkPicture,
  StrokeCap,
  StrokeJoin,
} from '@shopify/react-native-skia';
import { useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { type DrawingCanvasProps, type DrawnShape, followDrawing } from './drawing';

declare global {
  /** The drawing library's own way past React. */
  var SkiaViewApi: ISkiaViewApi;
}

export function DrawingCanvas({ drawing, zoom }: DrawingCanvasProps) {
  const view = useRef<SkiaPictureView>(null);
  useEffect(() => {
    const paths = new WeakMap<DrawnShape, SkPath>();
    const pathOf = (shape: DrawnShape) => {
      const path = paths.get(shape) ?? Skia.Path.MakeFromSVGString(shape.outline);
      if (path) paths.set(shape, path);
      return path;
    };
    const paint = Skia.Paint();
    paint.setAntiAlias(true);
    paint.setStrokeCap(StrokeCap.Round);
    paint.setStrokeJoin(StrokeJoin.Round);

    const record = (): SkPicture => {
      const { scale, tx, ty } = zoom.get();
      const recorder = Skia.PictureRecorder();
      const canvas = recorder.beginRecording();
      canvas.translate(tx, ty);
      canvas.scale(scale, scale);
      for (const shape of drawing.shapes()) {
        const path = pathOf(shape);
        if (!path) continue;
        paint.setColor(Skia.Color(shape.color));
        paint.setAlphaf(shape.opacity);
        paint.setStyle(shape.thickness ? PaintStyle.Stroke : PaintStyle.Fill);
        paint.setStrokeWidth(shape.thickness ?? 0);
        canvas.drawPath(path, paint);
      }
      return recorder.finishRecordingAsPicture();
    };

    let shown: SkPicture | null = null;
    const { stop } = followDrawing({ drawing, zoom }, () => {
      if (!view.current) return;
      const next = record();
      SkiaViewApi.setJsiProperty(view.current.nativeId, 'picture', next);
      view.current.redraw();
      shown?.dispose();
      shown = next;
    });
    return () => {
      stop();
      shown?.dispose();
    };
  }, [drawing, zoom]);

  return <SkiaPictureView ref={view} pointerEvents="none" style={StyleSheet.absoluteFill} />;
}
