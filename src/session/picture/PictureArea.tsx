// The remote picture, with everything that points at it or lies on it.
import { type ReactNode, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { HardwareMouseOverlay } from '#/platform/input/HardwareMouseOverlay';
import { TouchArea } from '#/platform/input/TouchArea';
import { useSettings } from '#/settings/SettingsProvider';
import { useHostFacts } from '../ground/HostFacts';
import { useSession } from '../ground/SessionContext';
import type { RemoteControls } from '../input/RemoteControls';
import type { AllowedGestures } from '../input/TouchGestures';
import { POINTER_SIZE, PointerMark } from './PointerMark';
import { StreamDisplay } from './StreamDisplay';
import { ToolsOnlyNotice } from './ToolsOnlyNotice';
import { useVideoTrack } from './useVideoTrack';
import { VideoDisplay } from './VideoDisplay';

type PictureAreaProps = {
  controls: RemoteControls;
  /** An attached mouse points at the picture itself. */
  hasMouse: boolean;
  /** What bare fingers may do. */
  fingers: AllowedGestures;
  /** The space to leave below. */
  bottom: number;
  /** What lies over the picture and moves with it. */
  children: ReactNode;
};

export function PictureArea({ controls, hasMouse, fingers, bottom, children }: PictureAreaProps) {
  const { client, status, toolsOnly, obstacle, bars } = useSession();
  const { cameraSource, controlAvailable } = useHostFacts();
  const { videoFit } = useSettings().settings;
  const { gestures, viewport } = controls;
  const screen = controlAvailable === false ? 'seenScreen' : 'controlledScreen';
  const { stream, size } = useVideoTrack(client, viewport, cameraSource ? 'camera' : screen);
  // The whole mark keeps off the bars.
  const head = bars.top + POINTER_SIZE / 2;
  const foot = Math.max(0, bars.bottom - bottom) + POINTER_SIZE / 2;
  useEffect(() => viewport.setCovered({ head, foot }), [viewport, head, foot]);
  const isConnected = status === 'connected';
  const pointer = fingers === 'all' && isConnected && !obstacle && (
    <PointerMark controls={controls} />
  );

  return (
    <View
      style={[StyleSheet.absoluteFill, { bottom }]}
      onLayout={({ nativeEvent }) => viewport.setView(nativeEvent.layout)}
    >
      <TouchArea
        style={StyleSheet.absoluteFill}
        onFingers={(places, at) => gestures.update(places, at)}
        onTouchLost={() => gestures.cancel()}
      >
        {/* Fingers are told where they are on the area, not on a picture that may be zoomed. */}
        <View style={[StyleSheet.absoluteFill, styles.picture]}>
          {toolsOnly ? (
            <ToolsOnlyNotice />
          ) : stream ? (
            <StreamDisplay
              key={stream.id}
              stream={stream}
              viewport={viewport}
              size={size}
              fit={videoFit}
            >
              {pointer}
            </StreamDisplay>
          ) : (
            <VideoDisplay viewport={viewport} fit={videoFit}>
              {pointer}
            </VideoDisplay>
          )}
        </View>
        {hasMouse && isConnected && !toolsOnly && (
          <HardwareMouseOverlay style={StyleSheet.absoluteFill} />
        )}
        {children}
      </TouchArea>
    </View>
  );
}

const styles = StyleSheet.create({ picture: { pointerEvents: 'none' } });
