// The heading above a group of controls.
import { type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';
import { useLanguage } from '#/i18n/i18n';
import { textStartStyle, trackingFor } from './rtl';
import { font, space, useColors } from './theme';

type SectionLabelProps = { children: string; style?: StyleProp<TextStyle> };

export function SectionLabel({ children, style }: SectionLabelProps) {
  const { subtext } = useColors();
  const language = useLanguage();
  const letterSpacing = trackingFor(language, 0.9);
  // Android's `textTransform` follows the phone's language, in which an "i" may have another capital.
  const capitals = children.toLocaleUpperCase(language);
  return (
    <Text
      role="heading"
      style={[styles.label, textStartStyle(), { color: subtext, letterSpacing }, style]}
    >
      {capitals}
    </Text>
  );
}

const styles = StyleSheet.create({
  label: {
    marginBottom: space.sm,
    marginStart: space.xs,
    fontSize: font.micro,
    fontWeight: '700',
  },
});
