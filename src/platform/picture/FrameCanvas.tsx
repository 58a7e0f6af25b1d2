// Shows a picture that arrives as encoded images; it fills its parent. Neither a new image nor a
// step of a pinch draws the screen again.
import { FilterMode, MipmapMode, type SkImage, SkiaPictureView } from '@shopify/react-native-skia';
import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { FrameCanvasHandle, FrameCanvasProps } from './frameCanvasTypes';
import { paintView } from './paintView';
import { readImage } from './readImage';

export type { FrameCanvasHandle };

export function FrameCanvas({ ref, fit, zoom }: FrameCanvasProps) {
  const view = useRef<SkiaPictureView>(null);
  const latest = useRef<SkImage>(null);
  const [area, setArea] = useState({ width: 0, height: 0 });

  const paint = () => {
    const image = latest.current;
    if (!image) return;
    const whole = { x: 0, y: 0, width: image.width(), height: image.height() };
    const choose = fit === 'cover' ? Math.max : Math.min;
    const scale = choose(area.width / whole.width, area.height / whole.height);
    const width = whole.width * scale;
    const height = whole.height * scale;
    const place = { x: (area.width - width) / 2, y: (area.height - height) / 2, width, height };
    paintView(view.current, zoom, (canvas) =>
      canvas.drawImageRectOptions(image, whole, place, FilterMode.Linear, MipmapMode.None),
    );
  };

  useImperativeHandle(ref, () => ({
    async draw(bytes) {
      const image = readImage(bytes);
      if (!image) return false;
      // Thirty frames a second would fill the memory before anybody cleans up after them.
      latest.current?.dispose();
      latest.current = image;
      paint();
      return true;
    },
  }));

  // A screen on which nothing moves sends no next image.
  useEffect(paint);
  const repaint = useEffectEvent(paint);
  useEffect(() => zoom.subscribe(() => repaint()), [zoom]);
  useEffect(
    () => () => {
      latest.current?.dispose();
      latest.current = null;
    },
    [],
  );

  // The library's own views don't tell their size.
  return (
    <View
      style={StyleSheet.absoluteFill}
      onLayout={({ nativeEvent }) => setArea(nativeEvent.layout)}
    >
      <SkiaPictureView ref={view} style={StyleSheet.absoluteFill} />
    </View>
  );
}
