// The file panel's buttons: those of the running transfer, and those that start one.
import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { space, useColors } from '#/ui/theme';
import { type RemoteFolder, selectedFile } from './RemoteFolder';
import type { TransferControls } from './TransferControls';
import { peutEtreRetire } from './transferHistory';

const PAUSE_BUTTONS = {
  pause: { icon: 'pause-outline', text: 'files.pause' },
  pausing: { icon: 'hourglass-outline', text: 'files.statusPausing' },
  resume: { icon: 'play-outline', text: 'files.resume' },
  waiting: { icon: 'play-outline', text: 'files.pausedByPeer' },
} as const;

type PanelFooterProps = {
  folder: RemoteFolder;
  transfers: TransferControls;
  filesBlocked: boolean;
  /** Nothing comes or goes right now. */
  isOffline: boolean;
  /** What Download would fetch is in sight. */
  showsFiles: boolean;
};

export function PanelFooter({
  folder,
  transfers,
  filesBlocked,
  isOffline,
  showsFiles,
}: PanelFooterProps) {
  const t = useTexts();
  const colors = useColors();
  const { lines } = transfers.list;
  const shown = useSyncExternalStore(folder.state.subscribe, folder.state.get);
  const pause = useSyncExternalStore(transfers.pauseButton.subscribe, transfers.pauseButton.get);
  const preparation = useSyncExternalStore(
    transfers.preparation.subscribe,
    transfers.preparation.get,
  );
  const isActive = useSyncExternalStore(lines.subscribe, () =>
    lines.get().some(({ status }) => status === 'active'),
  );
  const canCancel = useSyncExternalStore(lines.subscribe, () => !lines.get().every(peutEtreRetire));
  const selected = selectedFile(shown);
  const outlined = [styles.button, { borderColor: colors.borderStrong }];
  // Whatever waits for the session would lose its place to one that is started meanwhile.
  const isAwaited = isOffline && canCancel;
  const cannotStart = filesBlocked || isActive || isAwaited || preparation !== null;
  return (
    <View style={[styles.footer, { borderTopColor: colors.borderStrong }]}>
      {canCancel && (
        <View style={styles.group}>
          {pause && (
            <PrimaryButton
              variant="ghost"
              icon={PAUSE_BUTTONS[pause].icon}
              label={t(PAUSE_BUTTONS[pause].text)}
              disabled={pause === 'pausing' || pause === 'waiting'}
              onPress={() => transfers.togglePause()}
              style={outlined}
            />
          )}
          <PrimaryButton
            variant="danger"
            icon="close-circle-outline"
            label={t('common.cancel')}
            onPress={() => transfers.cancel()}
            style={styles.button}
          />
        </View>
      )}
      <View style={styles.group}>
        <PrimaryButton
          variant="ghost"
          icon="arrow-up-outline"
          label={t('files.send')}
          disabled={cannotStart}
          loading={preparation === 'copying'}
          onPress={() => void transfers.upload(shown.path)}
          style={outlined}
        />
        {showsFiles && (
          <PrimaryButton
            icon="arrow-down-outline"
            label={t('files.download')}
            disabled={cannotStart || !selected}
            onPress={() => selected && void transfers.download(selected)}
            style={styles.button}
          />
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  footer: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: space.sm,
    paddingHorizontal: space.lg,
    paddingTop: space.sm,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  group: { flexGrow: 1, flexBasis: 280, flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  // Half the row, or all of it where a label needs more.
  button: {
    flexGrow: 1,
    flexShrink: 1,
    minWidth: '48%',
    minHeight: 44,
    paddingHorizontal: space.sm,
    paddingVertical: space.xs,
  },
});
