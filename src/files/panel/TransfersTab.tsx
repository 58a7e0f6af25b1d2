// The transfers of this session, newest first.
import { useSyncExternalStore } from 'react';
import { FlatList, StyleSheet } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { shareFile } from '#/platform/storage/shareFile';
import { LinkButton } from '#/ui/LinkButton';
import { Placeholder } from '#/ui/Placeholder';
import { space } from '#/ui/theme';
import { messageOf } from '../engine/errors';
import type { TransferLine, TransferList } from './TransferList';
import { TransferRow } from './TransferRow';
import { aQuelqueChoseARetirer } from './transferHistory';

/**
 * Subscribes to the session's transfer list and draws a row for each line, or a placeholder when
 * there is none. Removing and clearing go to the list, whose store then renders the tab again, so
 * no second copy of the lines is kept here. While the session is down, a line that stands still is
 * given to its row as a copy marked `resumePending`; the stored line stays as it is.
 */
type TransfersTabProps = {
  list: TransferList;
  /** The session is down. */
  isOffline: boolean;
  onError: (text: string) => void;
};

/** One that stands still with the session goes on with it. */
function standsStill({ status, paused, pausePending, speed }: TransferLine): boolean {
  // A speed of null, undefined or 0 counts as standing still. Paused lines, and those about to
  // pause, are left out because they wait for their user.
  return status === 'active' && !paused && !pausePending && !speed;
}

export function TransfersTab({ list, isOffline, onError }: TransfersTabProps) {
  const t = useTexts();
  const lines = useSyncExternalStore(list.lines.subscribe, list.lines.get);
  const remove = (id: string) => list.remove(id);
  // A failed share is reported through `onError`, and `void` marks that nobody waits for the
  // promise.
  const share = (uri: string) => void shareFile(uri).catch((error) => onError(messageOf(error)));
  if (lines.length === 0) {
    return <Placeholder icon="swap-vertical-outline" text={t('files.noTransfers')} />;
  }
  return (
    <>
      <LinkButton
        icon="trash-outline"
        label={t('files.clearHistory')}
        disabled={!aQuelqueChoseARetirer(lines)}
        onPress={() => list.clear()}
        style={styles.clear}
      />
      <FlatList
        data={lines}
        renderItem={({ item }) => (
          <TransferRow
            line={isOffline && standsStill(item) ? { ...item, resumePending: true } : item}
            onRemove={remove}
            onShare={share}
          />
        )}
        style={styles.list}
        contentContainerStyle={styles.rows}
      />
    </>
  );
}

const styles = StyleSheet.create({
  clear: { alignSelf: 'flex-end', marginHorizontal: space.sm },
  list: { flex: 1 },
  rows: { gap: space.sm, paddingHorizontal: space.lg, paddingBottom: space.sm },
});
