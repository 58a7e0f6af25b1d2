// An inventory on the screen: one card a section.
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { markRightToLeft } from '#/i18n/direction';
import { useTexts } from '#/i18n/i18n';
import { isLayoutRtl } from '#/platform/window/layoutDirection';
import { Card } from '#/ui/Card';
import { leftToRight, textEndStyle } from '#/ui/rtl';
import { SectionLabel } from '#/ui/SectionLabel';
import { font, space, useColors } from '#/ui/theme';
import { Label } from '../shared/Label';
import type { InventoryReport } from './inventoryReport';
import { type Row, sectionsOf } from './inventorySections';

export function InventoryView({ report }: { report: InventoryReport }) {
  const t = useTexts();
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <Label kind="detail">
        {t('inventory.collectedAt', { at: leftToRight(report.collected_at) })}
      </Label>
      {sectionsOf(report, t, 'screen').map(({ title, rows, rest }) => (
        <Section key={title} title={title}>
          {rows.map((row, at) => (
            <Kv key={at} row={row} />
          ))}
          {rest && <Label kind="detail">{rest}</Label>}
        </Section>
      ))}
      {report.errors.length > 0 && (
        <Section warns title={t('inventory.sections.errors')}>
          <Label selectable kind="detail" tone="warning">
            {report.errors.join('\n')}
          </Label>
        </Section>
      )}
    </ScrollView>
  );
}

type SectionProps = { title: string; warns?: boolean; children: ReactNode };

function Section({ title, warns, children }: SectionProps) {
  const { warning } = useColors();
  return (
    <View>
      <SectionLabel style={warns && { color: warning }}>{title}</SectionLabel>
      <Card elevated={false} style={styles.card}>
        {children}
      </Card>
    </View>
  );
}

function Kv({ row: [label, value, isSub] }: { row: Row }) {
  const { text } = useColors();
  const size = isSub && styles.small;
  return (
    <View style={[styles.row, isSub && styles.sub]}>
      <Label kind="detail" numberOfLines={2} style={[styles.label, size]}>
        {label}
      </Label>
      <Label
        kind="detail"
        numberOfLines={3}
        style={[styles.value, textEndStyle(), { color: text }, size]}
      >
        {isLayoutRtl() ? markRightToLeft(value) : value}
      </Label>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { gap: space.lg, padding: space.lg },
  card: { gap: space.sm, padding: space.md },
  row: { flexDirection: 'row', gap: space.md },
  sub: { paddingStart: space.md },
  label: { maxWidth: '50%' },
  value: { flex: 1 },
  small: { fontSize: font.caption },
});
