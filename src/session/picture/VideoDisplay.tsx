// The remote screen as a row of still images, of which only the newest counts.
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { type Binary, base64Of, bytesOf } from '#/common/binary';
import { FrameCanvas, type FrameCanvasHandle } from '#/platform/picture/FrameCanvas';
import { claimsTooMuch } from '#/platform/picture/imageLimit';
import { ZoomLayer } from '#/platform/picture/ZoomLayer';
import type { PictureFit } from '../geometry/pictureRect';
import type { Viewport } from '../geometry/Viewport';
import { useSession } from '../ground/SessionContext';
import { createFpsCounter } from './fpsCounter';
import { LatestFrame } from './LatestFrame';
import { PictureWait } from './PictureWait';

/**
 * The viewport is written as well as read: each image message sets its frame, and the zoom moves
 * canvas and fallback alike.
 */
type VideoDisplayProps = {
  viewport: Viewport;
  fit: PictureFit;
  /** What points at the picture, once there is one. */
  children: ReactNode;
};

export function VideoDisplay({ viewport, fit, children }: VideoDisplayProps) {
  const { client } = useSession();
  const canvas = useRef<FrameCanvasHandle>(null);
  // Nothing sets this back to false, so once an image was shown the children stay, even if the
  // client changes.
  const [hasPicture, setHasPicture] = useState(false);
  // The system's image view knows formats that the canvas doesn't, but is far slower.
  const [fallback, setFallback] = useState<{ uri: string; onLoad(): void } | null>(null);

  // Everything made in here belongs to one client; another client starts with a new counter, a new
  // frame queue and no canvas image.
  useEffect(() => {
    if (!client) return;
    const fps = createFpsCounter((frames) => client.reportFps(frames));
    const noteShown = () => {
      fps.tick();
      setHasPicture(true);
    };
    // Tells whether the canvas has managed an image from this client. From then on a failed draw
    // leaves the earlier picture standing instead of bringing in the slow view.
    let hasCanvasImage = false;
    const frames = new LatestFrame(async (image: Binary) => {
      // Without a mounted canvas the result is undefined, which counts as a failed draw.
      if (await canvas.current?.draw(image)) {
        hasCanvasImage = true;
        // The fallback lies above the canvas and would cover what was just drawn.
        setFallback(null);
        noteShown();
      } else if (!hasCanvasImage && !claimsTooMuch(bytesOf(image))) {
        // The frame counts when the view has loaded it, not when it is handed over, so the fps
        // stays that of pictures really seen.
        setFallback({ uri: `data:image/jpeg;base64,${base64Of(image)}`, onLoad: noteShown });
      }
    });
    const stopListening = client.onVideoData.listen((image, width, height) => {
      // The size is set for each message, before its image is taken and whether or not that image
      // gets drawn.
      viewport.setFrame(width, height);
      frames.take(image);
    });
    return () => {
      // Listening ends first, so that no image can arrive after the queue was told to forget.
      stopListening();
      frames.forget();
    };
  }, [client, viewport]);

  return (
    <View style={StyleSheet.absoluteFill}>
      <FrameCanvas ref={canvas} fit={fit} zoom={viewport.zoom} />
      {fallback && (
        <ZoomLayer zoom={viewport.zoom} style={StyleSheet.absoluteFill}>
          <Image
            testID="picture without the canvas"
            source={{ uri: fallback.uri }}
            onLoad={fallback.onLoad}
            resizeMode={fit}
            fadeDuration={0}
            style={StyleSheet.absoluteFill}
          />
        </ZoomLayer>
      )}
      {hasPicture ? children : <PictureWait />}
    </View>
  );
}
