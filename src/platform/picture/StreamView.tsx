// Shows a live video stream on its parent.
import { useEffect, useEffectEvent, useState } from 'react';
import { PixelRatio, StyleSheet, View } from 'react-native';
import { RTCView } from 'react-native-webrtc';
import { onAppActiveChange } from '../device/appState';
import type { PictureSize, StreamViewProps } from './streamTypes';

/** Beyond this, the picture can't be magnified. */
const LARGEST = 4;

export function StreamView({ stream, fit, place, onSize, onShown }: StreamViewProps) {
  const streamURL = stream.toURL();
  const [returnedAt, setReturnedAt] = useState<number | null>(null);
  const tellLost = useEffectEvent(() => onShown(false));
  useEffect(
    () =>
      // Android takes the image away with the app's window, and the library has none to put back.
      onAppActiveChange((active) => {
        if (!active) return;
        setReturnedAt(Date.now());
        tellLost();
      }),
    [],
  );

  return (
    <View style={[StyleSheet.absoluteFill, styles.leftToRight]}>
      <View style={place ? laidOut(place) : StyleSheet.absoluteFill}>
        <RTCView
          style={StyleSheet.absoluteFill}
          streamURL={streamURL}
          // Only a view that it fills has room for the very first image.
          objectFit={place ? 'cover' : fit}
          onDimensionsChange={({ nativeEvent: { width, height } }) => {
            onSize({ w: width, h: height });
            onShown(true);
          }}
        />
      </View>
      {returnedAt !== null && (
        // A view tells of the first image that reaches it, and of no other: this one waits for the next.
        <RTCView
          key={returnedAt}
          style={styles.lookout}
          streamURL={streamURL}
          onDimensionsChange={() => {
            setReturnedAt(null);
            onShown(true);
          }}
        />
      )}
    </View>
  );
}

/** As large as the picture's own pixels, and shrunk to its place: Android keeps no more of them than the view
 * is laid out for, and magnifies what is left. */
function laidOut(place: NonNullable<StreamViewProps['place']>) {
  const { frame, renderedW, renderedH, offsetX, offsetY } = place;
  const ownSize = frame.w / PixelRatio.getPixelSizeForLayoutSize(renderedW);
  const larger = Math.min(LARGEST, Math.max(1, ownSize));
  return {
    width: renderedW * larger,
    height: renderedH * larger,
    transformOrigin: 'top left',
    transform: [{ translateX: offsetX }, { translateY: offsetY }, { scale: 1 / larger }],
  };
}

/**
 * How a phone's camera shows. The library tells the size as it was sent, before the image is turned; the long
 * sides of a phone's camera and of its screen always lie the same way.
 */
export function cameraSize(sent: PictureSize, screen: PictureSize | null): PictureSize {
  const isTurned = screen !== null && sent.w > sent.h !== screen.w > screen.h;
  return isTurned ? { w: sent.h, h: sent.w } : sent;
}

const styles = StyleSheet.create({
  // The picture's place counts from the left in every language.
  leftToRight: { direction: 'ltr' },
  lookout: { position: 'absolute', width: 0, height: 0 },
});
