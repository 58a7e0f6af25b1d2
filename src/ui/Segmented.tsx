// A choice among a few values, all in sight.
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { chosen } from './chosen';
import { Icon, type IconName } from './Icon';
import { font, radius, shadow, space, useColors } from './theme';

type SegmentedProps<Value extends string | number> = {
  options: readonly { value: Value; label: string; icon?: IconName }[];
  value: Value;
  onChange: (value: Value) => void;
};

export function Segmented<Value extends string | number>({
  options,
  value,
  onChange,
}: SegmentedProps<Value>) {
  const colors = useColors();
  return (
    <View style={[styles.track, { backgroundColor: colors.inputBg, borderColor: colors.border }]}>
      {options.map((option) => {
        const selected = option.value === value;
        const color = selected ? colors.onAccent : colors.subtext;
        return (
          <Pressable
            key={String(option.value)}
            role="button"
            aria-label={option.label}
            {...chosen(selected)}
            hitSlop={{ top: space.xs, bottom: space.xs }}
            onPress={() => onChange(option.value)}
            style={({ pressed }) => [
              styles.segment,
              selected && [{ backgroundColor: colors.accent }, shadow(1)],
              pressed && styles.pressed,
            ]}
          >
            {option.icon && <Icon name={option.icon} size={15} color={color} />}
            <Text android_hyphenationFrequency="normal" style={[styles.label, { color }]}>
              {option.label}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  track: {
    flexDirection: 'row',
    gap: space.xs,
    padding: space.xs,
    borderRadius: radius.md,
    borderWidth: StyleSheet.hairlineWidth,
  },
  segment: {
    flex: 1,
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs + 2,
    paddingHorizontal: space.xs,
    paddingVertical: space.xs,
    borderRadius: radius.sm,
  },
  pressed: { opacity: 0.8 },
  label: {
    flexShrink: 1,
    minWidth: 0,
    fontSize: font.label,
    fontWeight: '600',
    textAlign: 'center',
  },
});
