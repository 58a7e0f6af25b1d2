// The remote picture as a live stream.
import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { StreamView } from '#/platform/picture/StreamView';
import { ZoomLayer } from '#/platform/picture/ZoomLayer';
import type { MediaStream } from '#/platform/webrtc/webrtc';
import type { PictureFit } from '../geometry/pictureRect';
import type { Viewport } from '../geometry/Viewport';
import { PictureWait } from './PictureWait';
import type { StreamSize } from './StreamSize';

/**
 * The caller supplies the one StreamSize that outlives the stream, since this component feeds it
 * video sizes and clears them again but never creates it.
 */
type StreamDisplayProps = {
  stream: MediaStream;
  viewport: Viewport;
  size: StreamSize;
  fit: PictureFit;
  /** What points at the picture, while there is one. */
  children: ReactNode;
};

/**
 * StreamView reports video sizes to size.takeVideo, which may set the viewport's frame. The
 * viewport in turn supplies the place and zoom used here.
 */
export function StreamDisplay({ stream, viewport, size, fit, children }: StreamDisplayProps) {
  // A new place draws this component again, whereas the zoom goes to ZoomLayer unread.
  const place = useSyncExternalStore(viewport.place.subscribe, viewport.place.get);
  // A report of "not shown" means lost only after a picture was there: awaited stays awaited,
  // shown becomes lost, and a later picture turns lost back into shown.
  const [picture, setPicture] = useState<'awaited' | 'shown' | 'lost'>('awaited');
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
          onShown={(isShown) =>
            setPicture((now) => (isShown ? 'shown' : now === 'awaited' ? 'awaited' : 'lost'))
          }
        />
      </ZoomLayer>
      {picture === 'shown' ? children : <PictureWait isLost={picture === 'lost'} />}
    </View>
  );
}
