// An action of one row or one card.
import { Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { chosen } from '#/ui/chosen';
import { described } from '#/ui/described';
import { Icon, type IconName } from '#/ui/Icon';
import { font, radius, space } from '#/ui/theme';
import { type Tone, useTone } from '#/ui/tones';

type SmallButtonProps = {
  label: string;
  onPress: () => void;
  /** Said in the label's place. */
  spoken?: string;
  /** What it is about, where others beside it do the same. */
  about?: string;
  tone?: Tone;
  icon?: IconName | undefined;
  disabled?: boolean;
  /** For one of several among which one is chosen. */
  selected?: boolean;
  /** Announced as disabled, but a press still tells why. */
  locked?: boolean;
  style?: StyleProp<ViewStyle>;
};

export function SmallButton({
  label,
  onPress,
  spoken = label,
  about,
  tone = 'accent',
  icon,
  disabled = false,
  selected,
  locked,
  style,
}: SmallButtonProps) {
  const { color, soft } = useTone(locked || selected === false ? 'plain' : tone);
  return (
    <Pressable
      role="button"
      aria-label={spoken}
      {...(about !== undefined && described(about))}
      {...(selected !== undefined && chosen(selected))}
      {...(locked ? { 'aria-disabled': true } : { disabled })}
      hitSlop={3}
      onPress={onPress}
      style={({ pressed }) => [
        styles.reach,
        style,
        (pressed || disabled) && { opacity: disabled ? 0.4 : 0.6 },
      ]}
    >
      {/* On Android only the children of a view that is announced as disabled take touches. */}
      <View style={[styles.button, { backgroundColor: soft }]}>
        {icon && <Icon name={icon} size={15} color={color} />}
        <Text numberOfLines={1} style={[styles.label, { color }]}>
          {label}
        </Text>
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  reach: { maxWidth: '100%' },
  button: {
    minHeight: 36,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs + 2,
    paddingHorizontal: space.md,
    borderRadius: radius.sm,
  },
  label: { flexShrink: 1, fontSize: font.label, fontWeight: '600' },
});
