// Where the files go that viewers send, and which files they may browse.
import { useEffect, useState } from 'react';
import { DEVICE_CTX } from '#/build/deviceClass';
import { useLifetime } from '#/common/useLifetime';
import { changeSafDir, ensureReceiveTargets, getSafDir } from '#/files/phone/receiveTargets';
import { describeSafDir } from '#/files/phone/safAddress';
import { changeSharedDir, clearSharedDir, getSharedDir } from '#/files/phone/sharedFolder';
import { useTexts } from '#/i18n/i18n';
import { showDialog } from '#/ui/dialogs/dialogs';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { StateCard } from '../parts/cards';
import { Words } from '../parts/Words';
import { DocumentRows, useEarlierDocuments } from '../received/ReceivedDocuments';

/** The folder that holds after an action, and what to tell of it; null when the user cancelled. */
type Outcome = { dir: string | null; message: string } | null;

const nameOf = (dir: string | null) => describeSafDir(dir) ?? '';

function useFolder(read: () => Promise<string | null>, title: string) {
  const until = useLifetime();
  const [dir, setDir] = useState<string | null>(null);
  const [isBusy, setBusy] = useState(false);
  useEffect(() => {
    void read().then((chosen) => until.aborted || setDir(chosen));
  }, [read, until]);

  const run = (action: () => Promise<Outcome>) => async () => {
    setBusy(true);
    const outcome = await action().finally(() => setBusy(false));
    if (!outcome) return;
    setDir(outcome.dir);
    showDialog({ title, message: outcome.message, until });
  };
  return { dir, isBusy, run };
}

export function ReceivedFilesCard() {
  const t = useTexts();
  const { dir, isBusy, run } = useFolder(getSafDir, t('host.receive.title'));
  const documents = useEarlierDocuments();

  const handleConfigureReceive = run(async () => {
    const { media, safDir } = await ensureReceiveTargets();
    const lines = [
      t(media ? 'host.receive.mediaOn' : 'host.receive.mediaOff'),
      t(safDir ? 'host.receive.folderOn' : 'host.receive.folderOff'),
    ];
    return { dir: safDir, message: lines.join('\n') };
  });
  const handleChangeFolder = run(async () => {
    const choice = await changeSafDir();
    const key = choice.dir ? 'host.receive.folderChanged' : 'host.receive.folderOff';
    return choice.cancelled ? null : { ...choice, message: t(key, { name: nameOf(choice.dir) }) };
  });

  return (
    <StateCard
      icon="download-outline"
      tone="active"
      title={t('host.receive.cardTitle')}
      subtitle={t(dir ? 'host.receive.currentFolder' : 'host.receive.withoutFolder', {
        name: nameOf(dir),
      })}
    >
      <PrimaryButton
        variant="ghost"
        icon="folder-open-outline"
        label={t('host.receive.configureBtn')}
        loading={isBusy}
        onPress={handleConfigureReceive}
      />
      {dir && (
        <PrimaryButton
          variant="ghost"
          icon="swap-horizontal-outline"
          label={t('host.receive.changeFolderBtn')}
          loading={isBusy}
          onPress={handleChangeFolder}
        />
      )}
      <Words kind="note">{t('host.receive.hint')}</Words>
      {documents.length > 0 && <DocumentRows documents={documents} />}
    </StateCard>
  );
}

export function SharedFolderCard() {
  const t = useTexts();
  const { dir, isBusy, run } = useFolder(getSharedDir, t('host.share.title'));

  const handleChangeSharedFolder = run(async () => {
    const choice = await changeSharedDir();
    const key = choice.dir ? 'host.share.folderChanged' : 'host.share.folderOff';
    return choice.cancelled ? null : { ...choice, message: t(key, { name: nameOf(choice.dir) }) };
  });
  const handleClearSharedFolder = run(async () => {
    await clearSharedDir();
    return { dir: null, message: t('host.share.cleared') };
  });

  return (
    <StateCard
      icon="folder-outline"
      tone="active"
      title={t('host.share.cardTitle')}
      subtitle={t(dir ? 'host.share.currentFolder' : 'host.share.cardSub', { name: nameOf(dir) })}
    >
      <PrimaryButton
        variant="ghost"
        icon="folder-open-outline"
        label={t(dir ? 'host.share.changeFolderBtn' : 'host.share.chooseFolderBtn')}
        loading={isBusy}
        onPress={handleChangeSharedFolder}
      />
      {dir && (
        <PrimaryButton
          variant="ghost"
          icon="close-circle-outline"
          label={t('host.share.clearBtn')}
          loading={isBusy}
          onPress={handleClearSharedFolder}
        />
      )}
      <Words kind="note">{t('host.share.hint', { context: DEVICE_CTX })}</Words>
    </StateCard>
  );
}
