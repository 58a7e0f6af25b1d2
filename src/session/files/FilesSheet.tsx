// The file panel as the session holds it, and what the session owes a transfer besides: the phone's
// notice, and telling the client while the viewer keeps itself from files.
import { useEffect } from 'react';
import { FileTransferPanel } from '#/files/panel/FileTransferPanel';
import { useStatusText } from '../connection/useStatusText';
import { useHostFacts } from '../ground/HostFacts';
import { useSession } from '../ground/SessionContext';
import { isFilesBlocked } from '../posture/posture';
import { useTransferNotice } from './useTransferNotice';

export function FilesSheet(sheet: { visible: boolean; onClose: () => void }) {
  const session = useSession();
  const { client } = session;
  const { platform } = useHostFacts();
  const statusText = useStatusText();
  const filesBlocked = isFilesBlocked(session);
  useTransferNotice(client);
  useEffect(() => client?.setLocalFilesRestricted(filesBlocked), [client, filesBlocked]);
  return (
    <FileTransferPanel
      {...sheet}
      client={client}
      offlineText={session.status === 'connected' ? null : statusText}
      filesBlocked={filesBlocked}
      hostIsAndroid={platform === 'android'}
    />
  );
}
