// The remote picture with everything that points at it.
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { TouchArea } from '#/platform/TouchArea';
import type { RemoteControls } from '../core/RemoteControls';

type PictureAreaProps = {
  controls: RemoteControls;
  /** What lies over the picture and moves with it. */
  children?: ReactNode;
};

export function PictureArea({ controls, children }: PictureAreaProps) {
  const { gestures, viewport } = controls;
  return (
    <View
      style={StyleSheet.absoluteFill}
      onLayout={({ nativeEvent }) => viewport.setView(nativeEvent.layout)}
    >
      <TouchArea
        style={StyleSheet.absoluteFill}
        onFingers={(fingers, at) => gestures.update(fingers, at)}
        onTouchLost={() => gestures.cancel()}
      >
        {children}
      </TouchArea>
    </View>
  );
}
