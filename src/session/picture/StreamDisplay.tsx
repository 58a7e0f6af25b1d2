// The remote picture as a live stream.
import { useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { StreamView } from '#/platform/picture/StreamView';
import { ZoomLayer } from '#/platform/picture/ZoomLayer';
import type { MediaStream } from '#/platform/webrtc/webrtc';
import type { PictureFit } from '../geometry/pictureRect';
import type { Viewport } from '../geometry/Viewport';
import { PictureWait } from './PictureWait';
import type { StreamSize } from './StreamSize';

type StreamDisplayProps = {
  stream: MediaStream;
  viewport: Viewport;
  size: StreamSize;
  fit: PictureFit;
};

export function StreamDisplay({ stream, viewport, size, fit }: StreamDisplayProps) {
  const place = useSyncExternalStore(viewport.place.subscribe, viewport.place.get);
  const [isShown, setShown] = useState(false);
  // The next stream has a size of its own.
  useEffect(() => () => size.forgetVideo(), [size]);
  return (
    <View style={StyleSheet.absoluteFill}>
      <ZoomLayer zoom={viewport.zoom} style={StyleSheet.absoluteFill}>
        <StreamView
          stream={stream}
          fit={fit}
          place={place}
          onSize={size.takeVideo}
          onShown={setShown}
        />
      </ZoomLayer>
      {!isShown && <PictureWait />}
    </View>
  );
}
