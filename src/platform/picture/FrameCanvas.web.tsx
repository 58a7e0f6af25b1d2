// Shows a picture that arrives as encoded images; it fills its parent.
import { useImperativeHandle, useRef } from 'react';
import { StyleSheet } from 'react-native';
import type { FrameCanvasHandle, FrameCanvasProps } from './frameCanvasTypes';
import { readImage } from './readImage';
import { ZoomLayer } from './ZoomLayer';

export type { FrameCanvasHandle };

export function FrameCanvas({ ref, fit, zoom }: FrameCanvasProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  useImperativeHandle(ref, () => ({
    async draw(image) {
      const bitmap = await readImage(image);
      const { current: target } = canvas;
      if (!bitmap || !target) {
        bitmap?.close();
        return false;
      }
      // Its own size decides how the page fits it.
      if (target.width !== bitmap.width) target.width = bitmap.width;
      if (target.height !== bitmap.height) target.height = bitmap.height;
      // The canvas takes the image as it is: nothing is copied, and every pixel is there to zoom into.
      target.getContext('bitmaprenderer')?.transferFromImageBitmap(bitmap);
      return true;
    },
  }));
  return (
    <ZoomLayer zoom={zoom} style={StyleSheet.absoluteFill}>
      <canvas ref={canvas} style={{ width: '100%', height: '100%', objectFit: fit }} />
    </ZoomLayer>
  );
}
