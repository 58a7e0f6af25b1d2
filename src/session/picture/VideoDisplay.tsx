// The remote screen as a row of still images, of which only the newest counts.
import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { FrameCanvas, type FrameCanvasHandle } from '#/platform/picture/FrameCanvas';
import { useConnection } from '../connection/ConnectionContext';
import { videoPlaceholderSpinnerVisible } from '../connection/sessionSituation';
import type { PictureFit } from '../geometry/pictureRect';
import type { Viewport } from '../geometry/Viewport';
import { useSession } from '../ground/SessionContext';
import { sessionColors } from '../ground/sessionTheme';
import { createFpsCounter } from './fpsCounter';
import { LatestFrame } from './LatestFrame';

type VideoDisplayProps = { viewport: Viewport; fit: PictureFit };

export function VideoDisplay({ viewport, fit }: VideoDisplayProps) {
  const { client } = useSession();
  const { situation } = useConnection();
  const canvas = useRef<FrameCanvasHandle>(null);
  const [hasPicture, setHasPicture] = useState(false);

  useEffect(() => {
    if (!client) return;
    const fps = createFpsCounter((frames) => client.reportFps(frames));
    const frames = new LatestFrame(async (image) => {
      if (!(await canvas.current?.draw(image))) return;
      fps.tick();
      setHasPicture(true);
    });
    client.onVideoData((image, width, height) => {
      viewport.setFrame(width, height);
      frames.take(image);
    });
    return () => frames.forget();
  }, [client, viewport]);

  return (
    <View style={StyleSheet.absoluteFill}>
      <FrameCanvas ref={canvas} fit={fit} zoom={viewport.zoom} />
      {!hasPicture && videoPlaceholderSpinnerVisible(situation) && (
        <View testID="waiting for the picture" style={[StyleSheet.absoluteFill, styles.waiting]}>
          <ActivityIndicator size="large" color={sessionColors.subtext} />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  waiting: { alignItems: 'center', justifyContent: 'center' },
});
