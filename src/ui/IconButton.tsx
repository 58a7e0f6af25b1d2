// A glyph that can be pressed.
import { Pressable, StyleSheet } from 'react-native';
import { described } from './described';
import { Icon, type IconName } from './Icon';
import { radius, useColors } from './theme';

type IconButtonProps = {
  name: IconName;
  onPress: () => void;
  /** What the button does, for screen readers. */
  accessibilityLabel: string;
  /** What it is about, where others beside it do the same. */
  about?: string;
  color?: string;
  size?: number;
  tinted?: boolean;
  disabled?: boolean;
};

export function IconButton({
  name,
  onPress,
  accessibilityLabel,
  about,
  color,
  size = 22,
  tinted = false,
  disabled = false,
}: IconButtonProps) {
  const colors = useColors();
  return (
    <Pressable
      role="button"
      aria-label={accessibilityLabel}
      {...(about !== undefined && described(about))}
      disabled={disabled}
      hitSlop={8}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        tinted && { backgroundColor: colors.accentSoft },
        (pressed || disabled) && { opacity: disabled ? 0.4 : 0.6 },
      ]}
    >
      <Icon name={name} size={size} color={color ?? colors.subtext} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
  },
});
