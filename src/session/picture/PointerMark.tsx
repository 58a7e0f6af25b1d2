// Where the next tap will go. Its middle is the spot: a computer's own arrow has its tip there, and a
// phone has none.
import { useEffect, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { ZoomLayer } from '#/platform/picture/ZoomLayer';
import { LEFT_TO_RIGHT } from '#/ui/leftToRight';
import type { RemoteControls } from '../input/RemoteControls';

export const POINTER_SIZE = 26;
/** One of them shows on any picture. */
const COLOUR = '#2563eb';
const LIGHT = '#ffffff';

export function PointerMark({ controls }: { controls: RemoteControls }) {
  const { viewport, pointer } = controls;
  const frame = useSyncExternalStore(viewport.frame.subscribe, viewport.frame.get);
  useEffect(() => {
    const tell = () => viewport.notePointer(pointer.spot.get().ty);
    tell();
    const stopFollowing = pointer.spot.subscribe(tell);
    return () => {
      stopFollowing();
      viewport.notePointer(null);
    };
  }, [viewport, pointer]);
  if (!frame) return null;
  return (
    // It lies so many points from the left in every language.
    <View style={[StyleSheet.absoluteFill, LEFT_TO_RIGHT.style, styles.area]}>
      <ZoomLayer zoom={pointer.spot} style={StyleSheet.absoluteFill}>
        <View testID="pointer" style={styles.ring}>
          <View style={[styles.line, styles.middle]}>
            <View style={[styles.line, styles.inner]} />
          </View>
        </View>
      </ZoomLayer>
    </View>
  );
}

const styles = StyleSheet.create({
  area: { pointerEvents: 'none', overflow: 'hidden' },
  ring: {
    position: 'absolute',
    left: -POINTER_SIZE / 2,
    top: -POINTER_SIZE / 2,
    width: POINTER_SIZE,
    height: POINTER_SIZE,
    borderRadius: POINTER_SIZE / 2,
    borderWidth: 1.5,
    borderColor: LIGHT,
  },
  line: { flex: 1, borderRadius: POINTER_SIZE / 2 },
  middle: { borderWidth: 2.5, borderColor: COLOUR },
  inner: { borderWidth: 1, borderColor: LIGHT },
});
