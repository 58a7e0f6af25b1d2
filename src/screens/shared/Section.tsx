// What a page of settings is made of: sections under a heading, and their cards of rows.
import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Card } from '#/ui/Card';
import { Hint } from '#/ui/Hint';
import { named } from '#/ui/named';
import { SectionLabel } from '#/ui/SectionLabel';
import { space } from '#/ui/theme';

type SectionProps = { label: string; hint?: string; children: ReactNode };

export function Section({ label, hint, children }: SectionProps) {
  return (
    <View role="group" {...named(label)}>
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

/** The style that holds the list of a sheet to its share of the window. */
export function useListCap() {
  const { height } = useWindowDimensions();
  return { flexGrow: 0, flexShrink: 1, maxHeight: Math.round(height * 0.55) };
}

const styles = StyleSheet.create({
  blocks: { gap: space.md },
  rows: { paddingHorizontal: space.lg, paddingVertical: space.xs },
});
