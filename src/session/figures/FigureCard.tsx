// A small card of figures over the picture; touches go through it.
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { named } from '#/ui/named';
import { textStartStyle } from '#/ui/rtl';
import { font, space } from '#/ui/theme';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';

type FigureCardProps = {
  title: string;
  /** Stands at the end of the title's line. */
  note?: string | false;
  children?: ReactNode;
};

export function FigureCard({ title, note, children }: FigureCardProps) {
  return (
    <View role="group" {...named(title)} style={styles.card}>
      <View style={styles.line}>
        <Text style={[styles.title, textStartStyle()]}>{title}</Text>
        {note && <Text style={styles.note}>{note}</Text>}
      </View>
      {children}
    </View>
  );
}

type FigureProps = { label: string; value: string; color?: string };

export function Figure({ label, value, color = '#e2e8f0' }: FigureProps) {
  return (
    <View style={styles.line}>
      <Text numberOfLines={1} style={[styles.label, textStartStyle()]}>
        {label}
      </Text>
      <Text style={[styles.value, { color }]}>{value}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    minWidth: 150,
    maxWidth: 220,
    gap: 3,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: sessionRadius.button,
    backgroundColor: sessionColors.bar,
    pointerEvents: 'none',
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  title: { flex: 1, color: sessionColors.text, fontSize: font.caption, fontWeight: '700' },
  note: { color: sessionColors.faint, fontSize: font.micro, fontWeight: '600' },
  label: { flex: 1, color: sessionColors.subtext, fontSize: font.caption },
  value: { fontSize: font.caption, fontWeight: '600', fontVariant: ['tabular-nums'] },
});
