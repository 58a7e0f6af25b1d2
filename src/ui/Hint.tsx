// A short explanation under a control.
import type { ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { textStartStyle } from './rtl';
import { font, space, useColors } from './theme';

export function Hint({ children }: { children: ReactNode }) {
  const { subtext } = useColors();
  return <Text style={[styles.hint, textStartStyle(), { color: subtext }]}>{children}</Text>;
}

const styles = StyleSheet.create({
  hint: {
    marginTop: space.sm,
    marginStart: space.xs,
    fontSize: font.caption,
    lineHeight: 18,
  },
});
