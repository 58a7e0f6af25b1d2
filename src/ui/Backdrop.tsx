// The dimmed screen behind a sheet or a dialog; a tap on it closes what lies over it.
import { Pressable, StyleSheet } from 'react-native';

type BackdropProps = {
  onPress?: () => void;
  /** Its name for screen readers; without one they skip it. */
  label?: string;
};

export function Backdrop({ onPress, label }: BackdropProps) {
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-hidden={!label}
      tabIndex={-1}
      onPress={onPress}
      style={[StyleSheet.absoluteFill, styles.backdrop]}
    />
  );
}

const styles = StyleSheet.create({
  backdrop: { backgroundColor: 'rgba(0,0,0,0.5)' },
});
