// The heading above a group of controls.
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';
import { textStartStyle, trackingFor, useLanguage } from './rtl';
import { font, space, useColors } from './theme';

type SectionLabelProps = { children: ReactNode; style?: StyleProp<TextStyle> };

export function SectionLabel({ children, style }: SectionLabelProps) {
  const { subtext } = useColors();
  const letterSpacing = trackingFor(useLanguage(), 0.9);
  return (
    <Text
      role="heading"
      style={[styles.label, textStartStyle(), { color: subtext, letterSpacing }, style]}
    >
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({
  label: {
    marginBottom: space.sm,
    marginStart: space.xs,
    fontSize: font.micro,
    fontWeight: '700',
    textTransform: 'uppercase',
  },
});
