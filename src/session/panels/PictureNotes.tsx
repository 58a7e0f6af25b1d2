// What lies right over the picture, below the banners: an image from the remote clipboard, and figures.
import { StyleSheet, View } from 'react-native';
import { space } from '#/ui/theme';
import { ClipboardImagePanel } from './clipboardImage/ClipboardImagePanel';
import { LiveStats } from './figures/LiveStats';
import { Quality } from './figures/Quality';

export function PictureNotes() {
  return (
    <View style={styles.notes}>
      <ClipboardImagePanel />
      <View style={styles.figures}>
        <View style={styles.start}>
          <Quality />
        </View>
        <LiveStats />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  notes: { alignSelf: 'stretch', gap: space.sm, pointerEvents: 'box-none' },
  figures: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: space.sm,
    pointerEvents: 'box-none',
  },
  start: { flex: 1, pointerEvents: 'box-none' },
});
