// A short notice at the top of the picture; touches go through it.
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/ui/Icon';
import { live } from '#/ui/live';
import { font, space } from '#/ui/theme';
import { useSession } from './SessionContext';
import { sessionColors, sessionRadius } from './sessionTheme';
import type { Notice } from './useToast';

const SIGNS = {
  done: { name: 'checkmark-circle', color: sessionColors.success },
  problem: { name: 'alert-circle', color: sessionColors.warning },
} as const;

export function Toast({ text, kind }: Notice) {
  const { bars } = useSession();
  return (
    <View style={[styles.place, { top: bars.top + bars.notes + space.lg }]}>
      <View {...live('status')} style={styles.toast}>
        <Icon {...SIGNS[kind]} size={18} />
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
