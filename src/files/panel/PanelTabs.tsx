// The two tabs in the file panel's header; the second one counts the transfers.
import { useSyncExternalStore } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { font, radius, space, useColors } from '#/ui/theme';
import type { TransferList } from './TransferList';

export type PanelTab = 'files' | 'transfers';

type PanelTabsProps = { tab: PanelTab; onChange: (tab: PanelTab) => void; list: TransferList };

export function PanelTabs({ tab, onChange, list }: PanelTabsProps) {
  const t = useTexts();
  const colors = useColors();
  const count = useSyncExternalStore(list.lines.subscribe, () => list.lines.get().length);
  const tabs = [
    ['files', t('files.tabFiles')],
    ['transfers', t('files.tabTransfers') + (count > 0 ? ` (${count})` : '')],
  ] as const;
  return (
    <View role="tablist" style={[styles.track, { backgroundColor: colors.inputBg }]}>
      {tabs.map(([name, label]) => (
        <Pressable
          key={name}
          role="tab"
          aria-selected={name === tab}
          hitSlop={{ top: space.sm, bottom: space.sm }}
          onPress={() => onChange(name)}
          style={[styles.tab, name === tab && { backgroundColor: colors.accent }]}
        >
          <Text
            numberOfLines={1}
            // The count stands at its end.
            ellipsizeMode="middle"
            style={[styles.label, { color: name === tab ? colors.onAccent : colors.subtext }]}
          >
            {label}
          </Text>
        </Pressable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  track: {
    maxWidth: '100%',
    flexDirection: 'row',
    flexWrap: 'wrap',
    padding: 3,
    borderRadius: radius.md,
  },
  tab: {
    flexShrink: 1,
    minHeight: 32,
    justifyContent: 'center',
    paddingHorizontal: space.sm,
    borderRadius: radius.sm + 1,
  },
  label: { fontSize: font.caption, fontWeight: '600' },
});
