// The host's folder on display: the controls above it, and its entries.
import { useState, useSyncExternalStore } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { LongList } from '#/ui/LongList';
import { Placeholder } from '#/ui/Placeholder';
import { rowTops } from '#/ui/rowsInSight';
import { textStartStyle } from '#/ui/rtl';
import { font, space, useColors } from '#/ui/theme';
import { FileRow, fileRowHeight } from './FileRow';
import { FolderControls } from './FolderControls';
import { NewFolderModal } from './NewFolderModal';
import { entriesOnDisplay, type FolderState, type RemoteFolder } from './RemoteFolder';

type FilesTabProps = { folder: RemoteFolder; hostIsAndroid: boolean };

export function FilesTab({ folder, hostIsAndroid }: FilesTabProps) {
  const t = useTexts();
  const colors = useColors();
  const state = useSyncExternalStore(folder.state.subscribe, folder.state.get);
  const { truncation, items, dialog } = state;
  if (!state.isReady) {
    return (
      <Placeholder
        busy
        text={t('files.channelConnecting')}
        hint={t('files.channelConnectingHint')}
      />
    );
  }
  return (
    <>
      <FolderControls folder={folder} state={state} hostIsAndroid={hostIsAndroid} />
      {truncation && (
        <Text style={[styles.truncation, textStartStyle(), { color: colors.warning }]}>
          {t(truncation.isSearch ? 'files.truncatedMatches' : 'files.truncated', {
            shown: items.length,
            total: truncation.total,
          })}
        </Text>
      )}
      <Entries folder={folder} state={state} />
      {dialog && (
        <NewFolderModal
          existingNames={items.map(({ name }) => name)}
          busy={dialog.isBusy}
          error={dialog.error}
          onEdit={() => folder.clearDialogError()}
          onCreate={(name) => void folder.createFolder(name)}
          onCancel={() => folder.closeDialog()}
        />
      )}
    </>
  );
}

function Entries({ folder, state }: { folder: RemoteFolder; state: FolderState }) {
  const t = useTexts();
  const rowHeight = fileRowHeight(useWindowDimensions().fontScale);
  const [height, setHeight] = useState(3 * rowHeight);
  const { items, showsHidden, selectedPath, revealPath } = state;
  const entries = entriesOnDisplay(items, state.query.filter, showsHidden);
  const tops = rowTops(entries.map(() => rowHeight));
  const selectedAt = entries.findIndex(({ path }) => path === selectedPath);
  return (
    <View style={styles.fill} onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
      {state.isLoading ? (
        <Placeholder busy />
      ) : entries.length === 0 ? (
        <Placeholder icon="folder-open-outline" text={t('files.noFiles')} />
      ) : (
        <LongList
          key={revealPath}
          items={entries}
          tops={tops}
          // Also after a look at the transfers, the list is back at the selected entry.
          opensAt={{
            y: selectedAt < 0 ? 0 : Math.max(0, (selectedAt + 0.5) * rowHeight - height / 2),
            rowsAt: 0,
          }}
          draw={(entry) => (
            <FileRow
              key={entry.path}
              entry={entry}
              height={rowHeight}
              isSelected={entry.path === selectedPath}
              onPress={folder.press}
            />
          )}
          style={styles.fill}
          contentStyle={styles.rows}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  truncation: { paddingHorizontal: space.lg, paddingVertical: space.xs, fontSize: font.caption },
  fill: { flex: 1 },
  rows: { paddingHorizontal: space.sm },
});
