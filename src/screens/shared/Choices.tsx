// One choice among a few: chips that wrap, or for longer labels one line each.
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/ui/Icon';
import { textStartStyle } from '#/ui/rtl';
import { spacePresses } from '#/ui/spacePresses';
import { font, radius, space, useColors } from '#/ui/theme';

type ChoicesProps = {
  /** What is chosen, for screen readers. */
  label: string;
  options: readonly { value: string; label: string }[];
  value: string;
  onChange: (value: string) => void;
  disabled: boolean;
  stacked?: boolean;
};

export function Choices({ label, options, value, onChange, disabled, stacked }: ChoicesProps) {
  const colors = useColors();
  return (
    <View role="radiogroup" aria-label={label} style={[styles.group, !stacked && styles.wrapping]}>
      {options.map((option) => {
        const checked = option.value === value;
        const color = checked ? colors.accent : colors.subtext;
        const choose = () => onChange(option.value);
        return (
          <Pressable
            key={option.value}
            {...(!disabled && spacePresses(choose))}
            role="radio"
            aria-label={option.label}
            aria-checked={checked}
            disabled={disabled}
            onPress={choose}
            style={({ pressed }) => [
              styles.option,
              stacked && styles.line,
              checked
                ? { borderColor: colors.accent, backgroundColor: colors.accentSoft }
                : { borderColor: colors.borderStrong },
              (pressed || disabled) && styles.dimmed,
            ]}
          >
            {stacked && (
              <Icon
                name={checked ? 'radio-button-on' : 'radio-button-off'}
                size={20}
                color={color}
              />
            )}
            <Text style={[styles.label, textStartStyle(), { color }]}>{option.label}</Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  group: { gap: space.sm },
  wrapping: { flexDirection: 'row', flexWrap: 'wrap' },
  option: {
    minHeight: 40,
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderRadius: radius.xl,
    borderWidth: 1,
  },
  line: { minHeight: 46, borderRadius: radius.md },
  dimmed: { opacity: 0.6 },
  label: { flexShrink: 1, fontSize: font.body - 1, fontWeight: '600' },
});
