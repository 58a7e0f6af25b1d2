// What a page of settings is made of: sections under a heading, and their cards of rows.
import type { ReactNode } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Card } from '#/ui/Card';
import { Hint } from '#/ui/Hint';
import { Icon } from '#/ui/Icon';
import { textEndStyle } from '#/ui/rtl';
import { SectionLabel } from '#/ui/SectionLabel';
import { font, space, useColors } from '#/ui/theme';

type SectionProps = { label: string; hint?: string; children: ReactNode };

export function Section({ label, hint, children }: SectionProps) {
  return (
    <View role="group" aria-label={label}>
      <SectionLabel>{label}</SectionLabel>
      <View style={styles.blocks}>{children}</View>
      {hint ? <Hint>{hint}</Hint> : null}
    </View>
  );
}

export function RowCard({ children }: { children: ReactNode }) {
  return (
    <Card padded={false} style={styles.rows}>
      {children}
    </Card>
  );
}

type RowValueProps = { text: string; color?: string | undefined; leadsOn?: boolean };

/** The end of a row: what is set, and a chevron where a tap changes it. */
export function RowValue({ text, color, leadsOn = false }: RowValueProps) {
  const { subtext, placeholder } = useColors();
  return (
    <View style={styles.end}>
      <Text numberOfLines={2} style={[styles.value, textEndStyle(), { color: color ?? subtext }]}>
        {text}
      </Text>
      {leadsOn && <Icon name="chevron-forward" size={18} color={placeholder} />}
    </View>
  );
}

/** The style that holds the list of a sheet to its share of the window. */
export function useListCap() {
  const { height } = useWindowDimensions();
  return { flexGrow: 0, flexShrink: 1, maxHeight: Math.round(height * 0.55) };
}

const styles = StyleSheet.create({
  blocks: { gap: space.md },
  rows: { paddingHorizontal: space.lg, paddingVertical: space.xs },
  end: { maxWidth: '42%', flexDirection: 'row', alignItems: 'center', gap: space.xs },
  value: { flexShrink: 1, fontSize: font.body - 1, fontWeight: '500' },
});
