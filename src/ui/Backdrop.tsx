// The dimmed screen behind a sheet or a dialog; a tap on it closes what lies over it. Screen readers skip it:
// it is as large as the screen, and they press the middle of what they find.
import { Pressable, StyleSheet } from 'react-native';

export function Backdrop({ onPress }: { onPress?: () => void }) {
  return (
    <Pressable
      aria-hidden
      tabIndex={-1}
      onPress={onPress}
      style={[StyleSheet.absoluteFill, styles.backdrop]}
    />
  );
}

const styles = StyleSheet.create({
  backdrop: { backgroundColor: 'rgba(0,0,0,0.5)' },
});
