// A choice that is on or off, with its text beside it.
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { described } from './described';
import { Icon } from './Icon';
import { textStartStyle } from './rtl';
import { spacePresses } from './spacePresses';
import { font, space, useColors } from './theme';

type CheckBoxProps = {
  label: string;
  checked: boolean;
  onChange: (checked: boolean) => void;
  hint?: string;
  disabled?: boolean;
  /** Shown in place of the label's text, for labels that hold links. */
  children?: ReactNode;
};

export function CheckBox({
  label,
  checked,
  onChange,
  hint,
  disabled = false,
  children,
}: CheckBoxProps) {
  const colors = useColors();
  const toggle = () => onChange(!checked);
  return (
    <Pressable
      {...(!disabled && spacePresses(toggle))}
      role="checkbox"
      aria-label={label}
      {...described(hint)}
      aria-checked={checked}
      disabled={disabled}
      hitSlop={4}
      onPress={toggle}
      style={({ pressed }) => [
        styles.box,
        (pressed || disabled) && { opacity: disabled ? 0.5 : 0.6 },
      ]}
    >
      <Icon
        name={checked ? 'checkbox' : 'square-outline'}
        size={22}
        color={checked ? colors.accent : colors.subtext}
      />
      <View style={styles.texts}>
        {children ?? (
          <Text style={[styles.label, textStartStyle(), { color: colors.text }]}>{label}</Text>
        )}
        {hint ? (
          <Text style={[styles.hint, textStartStyle(), { color: colors.subtext }]}>{hint}</Text>
        ) : null}
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  box: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm + 2,
  },
  texts: { flex: 1, gap: 2 },
  label: { fontSize: font.body - 1, lineHeight: 20 },
  hint: { fontSize: font.caption, lineHeight: 16 },
});
