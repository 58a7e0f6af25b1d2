// A lesser action, shown as a line of text in the action colour.
import { Pressable, type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native';
import { Icon, type IconName } from './Icon';
import { textStartStyle } from './rtl';
import { font, space, useColors } from './theme';

type LinkButtonProps = {
  label: string;
  onPress: () => void;
  icon?: IconName;
  danger?: boolean;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
};

export function LinkButton({
  label,
  onPress,
  icon,
  danger = false,
  disabled = false,
  style,
}: LinkButtonProps) {
  const { accent, error } = useColors();
  const color = danger ? error : accent;
  return (
    <Pressable
      role="button"
      aria-label={label}
      disabled={disabled}
      hitSlop={4}
      onPress={onPress}
      style={({ pressed }) => [
        styles.link,
        (pressed || disabled) && { opacity: disabled ? 0.5 : 0.6 },
        style,
      ]}
    >
      {icon && <Icon name={icon} size={16} color={color} />}
      {/* A wrapped label beside an icon begins next to it. */}
      <Text style={[styles.label, icon && textStartStyle(), { color }]}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  link: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.sm,
    paddingHorizontal: space.sm,
  },
  label: {
    flexShrink: 1,
    minWidth: 0,
    fontSize: font.body - 1,
    fontWeight: '600',
    textAlign: 'center',
  },
});
