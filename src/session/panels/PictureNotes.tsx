// What lies right over the picture, below the banners: an image from the remote clipboard, and figures.
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { space } from '#/ui/theme';
import { ClipboardImagePanel } from './clipboardImage/ClipboardImagePanel';
import { LiveStats } from './figures/LiveStats';
import { Quality } from './figures/Quality';

/** From this width on the image has its place at the end side alone. */
const WIDE = 600;

export function PictureNotes() {
  const isWide = useWindowDimensions().width >= WIDE;
  return (
    <View style={[styles.notes, isWide ? styles.column : styles.rows]}>
      <ClipboardImagePanel />
      <View style={isWide ? styles.aside : styles.start}>
        <Quality />
      </View>
      <LiveStats />
    </View>
  );
}

const styles = StyleSheet.create({
  notes: { alignSelf: 'stretch', gap: space.sm, pointerEvents: 'box-none' },
  column: { alignItems: 'flex-end' },
  aside: { position: 'absolute', top: 0, start: 0, pointerEvents: 'box-none' },
  rows: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start' },
  start: { flex: 1, pointerEvents: 'box-none' },
});
