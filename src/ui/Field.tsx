// The parts of a form: an input under its label, and a choice that opens a picker.
import type { ReactNode } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { described } from './described';
import { Hint } from './Hint';
import { Icon } from './Icon';
import { textStartStyle } from './rtl';
import { TextField, type TextFieldProps } from './TextField';
import { font, radius, space, useColors } from './theme';

type LabelledProps = { label: string; hint?: string | undefined; children: ReactNode };

export function Labelled({ label, hint, children }: LabelledProps) {
  const { subtext } = useColors();
  return (
    <View>
      <Text style={[styles.label, textStartStyle(), { color: subtext }]}>{label}</Text>
      {children}
      {hint ? <Hint>{hint}</Hint> : null}
    </View>
  );
}

export function Field({ label, hint, ...input }: Omit<LabelledProps, 'children'> & TextFieldProps) {
  return (
    <Labelled label={label} hint={hint}>
      <TextField aria-label={label} {...input} />
    </Labelled>
  );
}

type ChoiceFieldProps = {
  /** What it is for: spoken, and shown while nothing is chosen. */
  prompt: string;
  value: string;
  onPress: () => void;
  loading?: boolean;
};

export function ChoiceField({ prompt, value, onPress, loading }: ChoiceFieldProps) {
  const colors = useColors();
  const color = value ? colors.text : colors.placeholder;
  return (
    <Pressable
      role="button"
      aria-label={prompt}
      {...described(value)}
      aria-busy={loading}
      disabled={loading}
      onPress={onPress}
      style={({ pressed }) => [
        styles.choice,
        { backgroundColor: colors.inputBg, borderColor: colors.border },
        pressed && styles.dimmed,
      ]}
    >
      <Text numberOfLines={2} style={[styles.value, textStartStyle(), { color }]}>
        {value || prompt}
      </Text>
      {loading ? (
        <ActivityIndicator color={colors.accent} />
      ) : (
        <Icon name="chevron-down" size={18} color={colors.subtext} />
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  label: {
    marginBottom: space.xs + 2,
    marginStart: space.xs,
    fontSize: font.label,
    fontWeight: '600',
  },
  choice: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderRadius: radius.md,
    borderWidth: 1,
  },
  dimmed: { opacity: 0.6 },
  value: { flex: 1, fontSize: font.body },
});
