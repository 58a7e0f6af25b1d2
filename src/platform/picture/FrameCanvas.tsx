// Shows a picture that arrives as encoded images; it fills its parent.
import { Canvas, Image, type SkImage, Skia } from '@shopify/react-native-skia';
import { useEffect, useImperativeHandle, useState, useSyncExternalStore } from 'react';
import { StyleSheet } from 'react-native';
import type { FrameCanvasHandle, FrameCanvasProps } from './frameCanvasTypes';

export type { FrameCanvasHandle };

export function FrameCanvas({ ref, fit, zoom }: FrameCanvasProps) {
  const [size, setSize] = useState({ width: 0, height: 0 });
  const [image, setImage] = useState<SkImage | null>(null);
  const { scale, tx, ty } = useSyncExternalStore(zoom.subscribe, zoom.get);

  useImperativeHandle(ref, () => ({
    async draw(bytes) {
      const data = Skia.Data.fromBytes(bytes);
      const next = Skia.Image.MakeImageFromEncoded(data);
      data.dispose();
      if (next) setImage(next);
      return next !== null;
    },
  }));
  // Thirty frames a second would fill the memory before anybody cleans up after them.
  useEffect(() => () => image?.dispose(), [image]);

  // Zoomed here rather than by a transform, for the image may have more pixels than the screen.
  return (
    <Canvas
      style={StyleSheet.absoluteFill}
      onLayout={({ nativeEvent }) => setSize(nativeEvent.layout)}
    >
      {image && (
        <Image
          image={image}
          fit={fit}
          x={tx}
          y={ty}
          width={size.width * scale}
          height={size.height * scale}
        />
      )}
    </Canvas>
  );
}
