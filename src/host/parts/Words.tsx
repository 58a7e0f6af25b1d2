// The few kinds of text that the host's screens and cards are written in.
import type { ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { textStartStyle } from '#/ui/rtl';
import { font, useColors } from '#/ui/theme';

type WordsProps = {
  kind?: keyof typeof styles;
  /** Without one, titles are strong and the rest is subdued. */
  color?: string;
  centered?: boolean;
  mostLines?: number;
  /** On one line, and shortened in the middle: at its end a file's name says what it is. */
  isFileName?: boolean;
  children: ReactNode;
};

export function Words({
  kind = 'detail',
  color,
  centered = false,
  mostLines,
  isFileName = false,
  children,
}: WordsProps) {
  const colors = useColors();
  const isStrong = kind === 'heading' || kind === 'title';
  return (
    <Text
      numberOfLines={isFileName ? 1 : mostLines}
      ellipsizeMode={isFileName ? 'middle' : 'tail'}
      role={kind === 'heading' ? 'heading' : undefined}
      style={[
        styles[kind],
        centered ? { textAlign: 'center' } : textStartStyle(),
        { color: color ?? (isStrong ? colors.text : colors.subtext) },
      ]}
    >
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({
  heading: { fontSize: font.title + 1, lineHeight: 25, fontWeight: '700' },
  title: { fontSize: font.body, lineHeight: 21, fontWeight: '700' },
  body: { fontSize: font.body, lineHeight: 22 },
  detail: { fontSize: font.label, lineHeight: 19 },
  note: { fontSize: font.caption, lineHeight: 17 },
});
