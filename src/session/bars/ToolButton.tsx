// A tool of the session's bars: an icon above its name.
import { Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { chosen } from '#/ui/chosen';
import { Icon, type IconName } from '#/ui/Icon';
import { font, space } from '#/ui/theme';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';

export type ToolButtonProps = {
  icon: IconName;
  label: string;
  onPress: () => void;
  active?: boolean;
  /** It ends or destroys something. */
  danger?: boolean;
  disabled?: boolean;
  /** Looks disabled, but a press says why. */
  dimmed?: boolean;
  /** A count on the icon's corner. */
  badge?: number;
  style?: StyleProp<ViewStyle>;
};

function contentColor({ danger, active }: Pick<ToolButtonProps, 'danger' | 'active'>): string {
  if (danger) return sessionColors.dangerText;
  return active ? sessionColors.onAccent : sessionColors.subtext;
}

export function ToolButton({
  icon,
  label,
  onPress,
  active = false,
  danger = false,
  disabled = false,
  dimmed = false,
  badge = 0,
  style,
}: ToolButtonProps) {
  const color = contentColor({ danger, active });
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-disabled={disabled || dimmed}
      {...chosen(active)}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        (active || pressed) && {
          backgroundColor: danger ? sessionColors.dangerSoft : sessionColors.accentSoft,
        },
        (disabled || dimmed) && styles.dimmed,
        style,
      ]}
    >
      <View>
        <Icon name={icon} size={21} color={color} />
        {badge > 0 && <Text style={styles.badge}>{badge > 9 ? '9+' : badge}</Text>}
      </View>
      <Text numberOfLines={2} style={[styles.label, { color }]}>
        {label}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    minWidth: 54,
    minHeight: 52,
    // Icons keep one line where some names take two.
    alignItems: 'center',
    gap: 3,
    paddingHorizontal: space.xs,
    paddingTop: space.sm,
    paddingBottom: space.xs,
    borderRadius: sessionRadius.button,
  },
  dimmed: { opacity: 0.45 },
  label: { maxWidth: '100%', fontSize: font.micro, lineHeight: 14, textAlign: 'center' },
  badge: {
    position: 'absolute',
    top: -6,
    start: 12,
    minWidth: 17,
    paddingHorizontal: 4,
    borderRadius: sessionRadius.pill,
    overflow: 'hidden',
    backgroundColor: sessionColors.danger,
    color: sessionColors.onAccent,
    fontSize: 10,
    lineHeight: 16,
    fontWeight: '700',
    textAlign: 'center',
  },
});
