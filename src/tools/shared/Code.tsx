// What a computer reads or wrote: letters of one width, from left to right in every language.
import { ScrollView, StyleSheet, Text, type TextProps, View } from 'react-native';
import { withoutPiles } from '#/common/withoutPiles';
import { LEFT_TO_RIGHT } from '#/ui/leftToRight';
import { font, radius, space, useColors } from '#/ui/theme';
import { type Tone, useTone } from '#/ui/tones';

/**
 * `as const` keeps the literal types that a text style asks for; as plain strings, 'left' and
 * 'ltr' would not fit it.
 */
export const MONOSPACE = {
  fontFamily: 'monospace',
  textAlign: 'left',
  writingDirection: 'ltr',
} as const;

/**
 * Piled-up marks are taken out of plain string children; nested elements are drawn as they come.
 * The caller's `style` stands last, so it wins over the colour and the font.
 */
export function Code({ tone, style, children, ...text }: TextProps & { tone?: Tone }) {
  const colors = useColors();
  // A hook can't be called conditionally, so without a tone 'plain' is looked up and its colour is
  // then left unused.
  const { color } = useTone(tone ?? 'plain');
  return (
    <View {...LEFT_TO_RIGHT}>
      <Text {...text} style={[styles.code, { color: tone ? color : colors.text }, style]}>
        {typeof children === 'string' ? withoutPiles(children) : children}
      </Text>
    </View>
  );
}

/** A long text in a box that scrolls. */
export function CodeBox({ text }: { text: string }) {
  const colors = useColors();
  return (
    <View {...LEFT_TO_RIGHT}>
      <ScrollView
        nestedScrollEnabled
        persistentScrollbar
        style={[styles.box, { backgroundColor: colors.bg }]}
      >
        <Code selectable style={styles.padded}>
          {text}
        </Code>
      </ScrollView>
    </View>
  );
}

/**
 * At the normal text size, 180 high with lines of 17 shows at most ten whole lines before the box
 * scrolls.
 */
const styles = StyleSheet.create({
  code: { ...MONOSPACE, fontSize: font.caption, lineHeight: 17 },
  box: { maxHeight: 180, borderRadius: radius.sm },
  padded: { padding: space.sm + 2 },
});
