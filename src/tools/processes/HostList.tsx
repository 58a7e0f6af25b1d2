// One of the host's lists, of any length, or why it doesn't show.
import type { ReactElement } from 'react';
import { StyleSheet } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { LongList } from '#/ui/LongList';
import { Placeholder } from '#/ui/Placeholder';
import { rowTops } from '#/ui/rowsInSight';
import type { Change, Listed } from './ProcessManager';

/** What both tabs are given. */
export type ListProps = {
  filter: string;
  viewOnly: boolean;
  disabled: boolean;
  onAsk: (change: Change) => void;
};

type HostListProps<Entry> = {
  known: Listed<Entry>;
  /** What the filter leaves of it, in the order to show. */
  shown: readonly Entry[];
  rowHeight: number;
  draw: (entry: Entry) => ReactElement;
};

export function HostList<Entry>({ known, shown, rowHeight, draw }: HostListProps<Entry>) {
  const t = useTexts();
  if (known.list.length === 0) {
    if (known.loading) return <Placeholder busy text={t('procMgr.loading')} />;
    if (known.error !== null) {
      return <Placeholder failed text={t('procMgr.errLoad', { msg: known.error })} />;
    }
  }
  if (shown.length === 0) return <Placeholder text={t('procMgr.empty')} />;
  return (
    <LongList
      items={shown}
      tops={rowTops(shown.map(() => rowHeight))}
      draw={draw}
      style={styles.list}
      contentStyle={null}
    />
  );
}

const styles = StyleSheet.create({ list: { flex: 1 } });
