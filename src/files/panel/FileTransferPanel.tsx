// The sheet in which a viewer browses a host's files and moves them, one at a time. It lives as long
// as the session: the folder, the search and the transfers outlast its closing.
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTexts } from '#/i18n/i18n';
import { BottomSheet } from '#/ui/BottomSheet';
import { Notice, OfflineNotice } from '#/ui/Notice';
import { Placeholder } from '#/ui/Placeholder';
import { FilesTab } from './FilesTab';
import { PanelFooter } from './PanelFooter';
import { type FileClient, PanelLink } from './PanelLink';
import { type PanelTab, PanelTabs } from './PanelTabs';
import { RemoteFolder } from './RemoteFolder';
import { TransferControls } from './TransferControls';
import { TransfersTab } from './TransfersTab';

/** A phone on its side has no height to spare: there the sheet takes the whole screen. */
const LOW_WINDOW = 480;
/** Below this width there is no room for an icon beside the title and the tabs. */
const NARROW_WINDOW = 440;

type FileTransferPanelProps = {
  visible: boolean;
  onClose: () => void;
  client: FileClient | null;
  /** Why nothing comes or goes right now, in the session's words. */
  offlineText?: string | null;
  filesBlocked?: boolean;
  hostIsAndroid?: boolean;
};

function makeParts(showTransfers: () => void) {
  const link = new PanelLink();
  const folder = new RemoteFolder(link);
  const transfers = new TransferControls(link, {
    onStart: showTransfers,
    onUploadedInto: (dir) => folder.noteUploadInto(dir),
  });
  return { link, folder, transfers };
}

export function FileTransferPanel({
  visible,
  onClose,
  client,
  offlineText = null,
  filesBlocked = false,
  hostIsAndroid = false,
}: FileTransferPanelProps) {
  const t = useTexts();
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  const [tab, setTab] = useState<PanelTab>('files');
  const [{ link, folder, transfers }] = useState(() => makeParts(() => setTab('transfers')));
  const error = useSyncExternalStore(link.error.subscribe, link.error.get);

  useEffect(() => link.follow(client, filesBlocked), [link, client, filesBlocked]);
  useEffect(
    () => client?.onFileTransferProgress((line) => transfers.hear(line)),
    [client, transfers],
  );
  useEffect(() => () => transfers.dispose(), [transfers]);
  useEffect(() => {
    if (!visible || filesBlocked) return;
    folder.reopen();
    const stopListening = client?.onFileTransferReady(() => folder.reopen());
    return () => {
      stopListening?.();
      folder.hide();
    };
  }, [visible, filesBlocked, client, folder]);

  const isLow = window.height < LOW_WINDOW;
  return (
    <BottomSheet
      visible={visible}
      title={t('files.title')}
      icon={window.width < NARROW_WINDOW ? undefined : 'folder-outline'}
      onClose={onClose}
      closeLabel={t('common.close')}
      ignoresTapBeside
      height={isLow ? window.height - insets.top : '85%'}
      sideInset={isLow ? Math.max(insets.left, insets.right) : undefined}
      tabs={<PanelTabs tab={tab} onChange={setTab} list={transfers.list} />}
    >
      {offlineText !== null && <OfflineNotice text={offlineText} />}
      {error !== null && <Notice tone="error" text={error} />}
      {tab === 'transfers' ? (
        <TransfersTab
          list={transfers.list}
          isOffline={offlineText !== null}
          onError={(text) => link.error.set(text)}
        />
      ) : filesBlocked ? (
        <Placeholder icon="folder-open-outline" text={t('permLevel.filesBlockedByRestriction')} />
      ) : (
        <FilesTab folder={folder} hostIsAndroid={hostIsAndroid} />
      )}
      <PanelFooter
        folder={folder}
        transfers={transfers}
        filesBlocked={filesBlocked}
        isOffline={offlineText !== null}
        showsFiles={tab === 'files'}
      />
    </BottomSheet>
  );
}
