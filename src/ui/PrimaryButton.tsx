// The main action of a screen or a dialog.
import type { Ref } from 'react';
import {
  ActivityIndicator,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  type ViewInstance,
  type ViewStyle,
} from 'react-native';
import { Icon, type IconName } from './Icon';
import { textStartStyle } from './rtl';
import { type ColorPalette, font, radius, shadow, space, useColors } from './theme';

export type ButtonVariant = 'primary' | 'danger' | 'ghost';

type PrimaryButtonProps = {
  label: string;
  onPress: () => void;
  icon?: IconName | undefined;
  disabled?: boolean;
  /** Shows a spinner and takes no presses. */
  loading?: boolean;
  variant?: ButtonVariant;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  ref?: Ref<ViewInstance>;
};

function contentColor(colors: ColorPalette, variant: ButtonVariant): string {
  return { primary: colors.onAccent, danger: colors.error, ghost: colors.accent }[variant];
}

function surface(colors: ColorPalette, variant: ButtonVariant, pressed: boolean): ViewStyle {
  switch (variant) {
    case 'primary':
      return { backgroundColor: pressed ? colors.accentPressed : colors.accent, ...shadow(1) };
    case 'danger':
      return { backgroundColor: colors.errorSoft, opacity: pressed ? 0.7 : 1 };
    case 'ghost':
      return { borderWidth: 1, borderColor: colors.borderStrong, opacity: pressed ? 0.7 : 1 };
  }
}

export function PrimaryButton({
  label,
  onPress,
  icon,
  disabled = false,
  loading = false,
  variant = 'primary',
  style,
  testID,
  ref,
}: PrimaryButtonProps) {
  const colors = useColors();
  const color = contentColor(colors, variant);
  const idle = disabled || loading;
  return (
    <Pressable
      ref={ref}
      role="button"
      aria-label={label}
      aria-busy={loading}
      disabled={idle}
      onPress={onPress}
      testID={testID}
      style={({ pressed }) => [
        styles.button,
        surface(colors, variant, pressed),
        idle && styles.idle,
        style,
      ]}
    >
      {loading ? (
        <ActivityIndicator color={color} />
      ) : (
        <>
          {icon && <Icon name={icon} size={18} color={color} />}
          {/* A wrapped label beside an icon begins next to it. */}
          <Text style={[styles.label, icon && textStartStyle(), { color }]}>{label}</Text>
        </>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.sm,
    paddingHorizontal: space.lg,
    paddingVertical: space.sm,
    borderRadius: radius.md,
  },
  idle: { opacity: 0.5 },
  label: {
    flexShrink: 1,
    minWidth: 0,
    fontSize: font.body,
    fontWeight: '700',
    textAlign: 'center',
  },
});
