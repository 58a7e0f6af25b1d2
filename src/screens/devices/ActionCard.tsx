// A card that leads somewhere: a glyph, two lines, and at its end where a press goes.
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { described } from '#/ui/described';
import { Icon, type IconName } from '#/ui/Icon';
import { textStartStyle } from '#/ui/rtl';
import { font, radius, space, useColors } from '#/ui/theme';

type ActionCardProps = {
  icon: IconName;
  title: string;
  text: string;
  /** Its name for screen readers. */
  label: string;
  onPress: () => void;
  onPressIn?: () => void;
  onPressOut?: () => void;
  /** Colours that set the card apart from plain ones. */
  look?: { background?: string; border?: string; tile?: string; glyph?: string };
  /** Which of the two lines stands out. */
  strong: 'title' | 'text';
  end: ReactNode;
};

export function ActionCard({
  icon,
  title,
  text,
  label,
  look = {},
  strong,
  end,
  ...press
}: ActionCardProps) {
  const colors = useColors();
  const line = (content: string, stands: boolean) => (
    <Text
      numberOfLines={stands ? 2 : 3}
      style={[
        stands ? styles.strong : styles.plain,
        textStartStyle(),
        { color: stands ? colors.text : colors.subtext },
      ]}
    >
      {content}
    </Text>
  );
  return (
    <Pressable
      role="button"
      aria-label={label}
      {...described(...[title, text].filter((line) => !label.includes(line)))}
      {...press}
      style={({ pressed }) => [
        styles.card,
        {
          backgroundColor: look.background ?? colors.cardBg,
          borderColor: look.border ?? colors.border,
        },
        pressed && styles.pressed,
      ]}
    >
      <View style={[styles.tile, { backgroundColor: look.tile ?? colors.accentSoft }]}>
        <Icon name={icon} size={20} color={look.glyph ?? colors.accent} />
      </View>
      <View style={styles.texts}>
        {line(title, strong === 'title')}
        {line(text, strong === 'text')}
      </View>
      {end}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  card: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    padding: space.md,
    borderRadius: radius.lg,
    borderWidth: StyleSheet.hairlineWidth,
  },
  pressed: { opacity: 0.7 },
  tile: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
  },
  texts: { flex: 1, gap: 2 },
  strong: { fontSize: font.body, lineHeight: 20, fontWeight: '600' },
  plain: { fontSize: font.caption, lineHeight: 17 },
});
