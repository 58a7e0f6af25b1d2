// A short notice at the top of the picture; touches go through it.
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/ui/Icon';
import { font, space } from '#/ui/theme';
import { useSession } from '../SessionContext';
import { sessionColors, sessionRadius } from '../sessionTheme';

export function Toast({ text }: { text: string }) {
  const { bars } = useSession();
  return (
    <View style={[styles.place, { top: bars.top + bars.notes + space.lg }]}>
      <View role="status" style={styles.toast}>
        <Icon name="checkmark-circle" size={18} color={sessionColors.success} />
        <Text style={styles.text}>{text}</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    left: space.lg,
    right: space.lg,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  toast: {
    // At the sides of a wide window stand figures.
    maxWidth: 420,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingVertical: space.sm,
    paddingHorizontal: space.lg,
    borderRadius: sessionRadius.pill,
    backgroundColor: sessionColors.bar,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: sessionColors.border,
  },
  text: { flexShrink: 1, color: sessionColors.text, fontSize: font.label },
});
