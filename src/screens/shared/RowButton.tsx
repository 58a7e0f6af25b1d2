// A small action at the end of a list's row. While its request is on the way it shows a spinner;
// a request that was sent is not sent again.
import { ActivityIndicator, Pressable, StyleSheet, Text } from 'react-native';
import { described } from '#/ui/described';
import { Icon, type IconName } from '#/ui/Icon';
import { font, radius, space, useColors } from '#/ui/theme';

type RowButtonProps = {
  icon: IconName;
  /** What it does, for screen readers. */
  label: string;
  text?: string;
  /** What the row is about: said after the label, which every row has. */
  about: string;
  request?: { status: 'sending' | 'sent' | 'error' } | undefined;
  onPress: () => void;
  onPressIn?: () => void;
  onPressOut?: () => void;
};

export function RowButton({ icon, label, text, about, request, ...press }: RowButtonProps) {
  const colors = useColors();
  const color = text ? colors.accent : colors.subtext;
  const disabled = request?.status === 'sending' || request?.status === 'sent';
  return (
    <Pressable
      role="button"
      aria-label={label}
      {...described(about)}
      disabled={disabled}
      hitSlop={text === undefined ? undefined : 5}
      {...press}
      style={({ pressed }) => [
        styles.button,
        text !== undefined && [styles.withText, { backgroundColor: colors.accentSoft }],
        (pressed || disabled) && { opacity: disabled ? 0.4 : 0.6 },
      ]}
    >
      {request?.status === 'sending' ? (
        <ActivityIndicator size="small" color={color} />
      ) : (
        <Icon name={icon} size={18} color={color} />
      )}
      {text !== undefined && <Text style={[styles.text, { color }]}>{text}</Text>}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    minWidth: 44,
    height: 44,
    // The row is as high as without it.
    marginVertical: -2,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs,
    borderRadius: radius.md,
  },
  withText: {
    height: 34,
    marginVertical: 0,
    paddingHorizontal: space.sm + 2,
    marginHorizontal: space.xs,
  },
  text: { fontSize: font.caption, fontWeight: '700' },
});
