// Shows or hides a field of the connect panel.
import { Pressable, StyleSheet, Text, useWindowDimensions } from 'react-native';
import { Icon, type IconName } from '#/ui/Icon';
import { font, radius, space, useColors } from '#/ui/theme';

type ToggleChipProps = {
  icon: IconName;
  label: string;
  expanded: boolean;
  onPress: () => void;
};

export function ToggleChip({ icon, label, expanded, onPress }: ToggleChipProps) {
  const colors = useColors();
  const { fontScale } = useWindowDimensions();
  const color = expanded ? colors.accent : colors.subtext;
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-expanded={expanded}
      onPress={onPress}
      style={({ pressed }) => [
        styles.chip,
        { flexBasis: 136 * Math.max(1, fontScale) },
        expanded
          ? { borderColor: colors.accent, backgroundColor: colors.accentSoft }
          : { borderColor: colors.border },
        pressed && styles.pressed,
      ]}
    >
      <Icon name={icon} size={16} color={color} />
      <Text style={[styles.label, { color }]}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  chip: {
    flexGrow: 1,
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs + 2,
    paddingHorizontal: space.sm + 2,
    paddingVertical: space.xs,
    borderRadius: radius.md,
    borderWidth: 1,
  },
  pressed: { opacity: 0.6 },
  label: { flexShrink: 1, fontSize: font.caption, lineHeight: 16, fontWeight: '600' },
});
