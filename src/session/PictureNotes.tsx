// What lies right over the picture, below the banners: an image from the remote clipboard, and figures.
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { space } from '#/ui/theme';
import { ClipboardImagePanel } from './clipboard/ClipboardImagePanel';
import { useConnection } from './connection/ConnectionContext';
import { LiveStats } from './figures/LiveStats';
import { Quality } from './figures/Quality';
import { useSession } from './ground/SessionContext';

/** From this width on, a notice has room between the figures. */
const WIDE = 820;

export function PictureNotes() {
  const { bars, setBarHeight } = useSession();
  const { situation } = useConnection();
  const insets = useSafeAreaInsets();
  const isWide = useWindowDimensions().width >= WIDE;
  const [heights, setHeights] = useState({ image: 0, all: 0 });

  const hasImage = heights.image > 0;
  const inTheMiddle = isWide && !hasImage ? 0 : heights.all;
  const tellTaken = useEffectEvent((height: number) => setBarHeight('notes', height));
  useEffect(() => tellTaken(inTheMiddle), [inTheMiddle]);

  // What covers them then takes no buttons below itself.
  if (situation === 'failed') return null;
  const sides = Math.max(insets.left, insets.right) + space.md;
  return (
    <View
      style={[
        styles.notes,
        !isWide && styles.twoLines,
        { top: bars.top + space.sm, paddingHorizontal: sides },
      ]}
      onLayout={({ nativeEvent }) =>
        setHeights((now) => ({ ...now, all: nativeEvent.layout.height }))
      }
    >
      <Quality />
      <View style={[styles.end, isWide && hasImage && { paddingEnd: space.sm }]}>
        <LiveStats />
      </View>
      <View
        style={[styles.image, !isWide && styles.line]}
        onLayout={({ nativeEvent }) =>
          setHeights((now) => ({ ...now, image: nativeEvent.layout.height }))
        }
      >
        <ClipboardImagePanel />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  notes: {
    position: 'absolute',
    start: 0,
    end: 0,
    flexDirection: 'row',
    alignItems: 'flex-start',
    pointerEvents: 'box-none',
  },
  // Turned round: the image comes last, and its line lies on top.
  twoLines: { flexWrap: 'wrap-reverse', alignItems: 'flex-end' },
  line: { width: '100%' },
  image: { alignItems: 'flex-end', pointerEvents: 'box-none' },
  // As wide as its card at least: with no width of its own it would share the image's line.
  end: { flexGrow: 1, alignItems: 'flex-end', pointerEvents: 'none' },
});
