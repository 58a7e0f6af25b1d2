// One line of a settings-style list.
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { described } from './described';
import { Icon, type IconName } from './Icon';
import { textEndStyle, textStartStyle } from './rtl';
import { spacePresses } from './spacePresses';
import { font, radius, space, useColors } from './theme';

export type RowProps = {
  label: string;
  sublabel?: string | undefined;
  icon?: IconName;
  /** What is set, at the end of the row. */
  value?: string;
  valueColor?: string | undefined;
  /** Shown at the end of the row, in place of the chevron. */
  right?: ReactNode;
  onPress?: () => void;
  /** With it the row is a switch to screen readers and keyboards. */
  checked?: boolean;
  danger?: boolean;
  disabled?: boolean;
  /** The first row of a card has no line above it. */
  first?: boolean;
};

export function Row({
  label,
  sublabel,
  icon,
  value,
  valueColor,
  right,
  onPress,
  checked,
  danger = false,
  disabled = false,
  first = false,
}: RowProps) {
  const colors = useColors();
  const frame = [styles.row, !first && [styles.line, { borderTopColor: colors.border }]];
  // In large letters the two don't fit side by side.
  const isLarge = useWindowDimensions().fontScale > 1.2;
  const set = value !== undefined && (
    <Text
      numberOfLines={2}
      style={[
        styles.value,
        isLarge ? textStartStyle() : [styles.beside, textEndStyle()],
        { color: valueColor ?? colors.subtext },
      ]}
    >
      {value}
    </Text>
  );
  const content = (
    <>
      {icon && (
        <View
          style={[styles.tile, { backgroundColor: danger ? colors.errorSoft : colors.accentSoft }]}
        >
          <Icon name={icon} size={18} color={danger ? colors.error : colors.accent} />
        </View>
      )}
      <View style={styles.texts}>
        <Text
          style={[styles.label, textStartStyle(), { color: danger ? colors.error : colors.text }]}
        >
          {label}
        </Text>
        {sublabel ? (
          <Text style={[styles.sublabel, textStartStyle(), { color: colors.subtext }]}>
            {sublabel}
          </Text>
        ) : null}
        {isLarge && set}
      </View>
      {!isLarge && set}
      {right}
    </>
  );
  if (!onPress) return <View style={frame}>{content}</View>;
  return (
    <Pressable
      {...(checked !== undefined && !disabled && spacePresses(onPress))}
      role={checked === undefined ? 'button' : 'switch'}
      aria-checked={checked}
      aria-label={label}
      {...described(sublabel, value)}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [frame, (pressed || disabled) && { opacity: disabled ? 0.5 : 0.6 }]}
    >
      {content}
      {!right && !disabled && <Icon name="chevron-forward" size={18} color={colors.placeholder} />}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingVertical: space.md,
  },
  line: { borderTopWidth: StyleSheet.hairlineWidth },
  tile: {
    width: 34,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.sm,
  },
  texts: { flex: 1, gap: 2 },
  label: { fontSize: font.body, fontWeight: '600' },
  beside: { maxWidth: '42%' },
  value: { fontSize: font.body - 1, fontWeight: '500' },
  sublabel: { fontSize: font.caption, lineHeight: 16 },
});
