// The tools' texts, in the few sizes that they have.
import { StyleSheet, Text, type TextProps } from 'react-native';
import { textStartStyle } from '#/ui/rtl';
import { font, useColors } from '#/ui/theme';
import { type Tone, useTone } from '#/ui/tones';

/**
 * The kinds are the keys of `styles` below, so a new entry there is at once a new kind.
 */
type LabelProps = TextProps & { kind?: keyof typeof styles; tone?: Tone | undefined };

export function Label({ kind = 'body', tone, style, ...text }: LabelProps) {
  const colors = useColors();
  const toned = useTone(tone ?? 'plain').color;
  // A given tone wins. Without one, 'detail' takes the plain tone's colour and the other kinds the
  // full text colour.
  const color = tone || kind === 'detail' ? toned : colors.text;
  return <Text {...text} style={[styles[kind], textStartStyle(), { color }, style]} />;
}

const styles = StyleSheet.create({
  name: { fontSize: font.body, lineHeight: 20, fontWeight: '600' },
  body: { fontSize: font.body, lineHeight: 22 },
  detail: { fontSize: font.label, lineHeight: 18 },
});
