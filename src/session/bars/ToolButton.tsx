// A tool of the session's bars: an icon above its name.
import { Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { chosen } from '#/ui/chosen';
import { described } from '#/ui/described';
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
  /** In a row, where it takes the width of its name. */
  inRow?: boolean;
  /** A count on the icon's corner. */
  badge?: number;
  /** What it holds for now: stands in place of the name, and is read out after it. */
  holds?: string | undefined;
  style?: StyleProp<ViewStyle>;
};

function contentColor({ danger, active }: Pick<ToolButtonProps, 'danger' | 'active'>): string {
  if (danger) return sessionColors.dangerText;
  return active ? sessionColors.onAccent : sessionColors.subtext;
}

/** A name of more letters is parted at a blank, where it has one. */
const SHORT_NAME = 13;

/** With larger letters a phone's bar would show two of its tools, and not the key that is held. */
const LARGEST_IN_ROW = 1.3;

/** One line, or two that are as even as its blanks allow. */
function linesOf(name: string): string[] {
  const offCentre = (at: number) => Math.abs(at - name.length / 2);
  const blanks = [...name.matchAll(/ /g)].map(({ index }) => index);
  const [at] = blanks.sort((a, b) => offCentre(a) - offCentre(b));
  if (at === undefined || name.length <= SHORT_NAME) return [name];
  return [name.slice(0, at), name.slice(at + 1)];
}

export function ToolButton({
  icon,
  label,
  onPress,
  active = false,
  danger = false,
  disabled = false,
  dimmed = false,
  inRow = false,
  badge = 0,
  holds,
  style,
}: ToolButtonProps) {
  const color = contentColor({ danger, active });
  const name = holds || label;
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-disabled={disabled || dimmed}
      {...chosen(active)}
      {...described(holds, badge > 0 ? String(badge) : undefined)}
      // React Native lets `false` overrule `aria-disabled`.
      disabled={disabled || undefined}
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
      {/* On Android only the children of a view that is announced as disabled take touches. */}
      {dimmed && <View collapsable={false} style={StyleSheet.absoluteFill} />}
      <View>
        <Icon name={icon} size={21} color={color} />
        {badge > 0 && <Text style={styles.badge}>{badge > 9 ? '9+' : badge}</Text>}
      </View>
      <View style={styles.name}>
        {/* Left to wrap by itself, a name that lacks room would break inside a word. */}
        {(inRow ? linesOf(name) : [name]).map((line) => (
          <Text
            key={line}
            numberOfLines={inRow ? 1 : 2}
            maxFontSizeMultiplier={inRow ? LARGEST_IN_ROW : undefined}
            style={[styles.label, { color }]}
          >
            {line}
          </Text>
        ))}
      </View>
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
  name: { maxWidth: '100%' },
  label: { fontSize: font.micro, lineHeight: 14, textAlign: 'center' },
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
