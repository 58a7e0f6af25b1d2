// The folder of the remote computer in which an installer is looked for. Every showing begins at home.
import { useEffect, useEffectEvent, useState } from 'react';
import { Epoch } from '#/common/Epoch';
import { type FileInfo, sortFiles } from '#/files/engine/listing';
import { useTexts } from '#/i18n/i18n';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import { outcomeOf } from '../shared/outcome';
import { isInstallerFile } from './installers';

const HOME = '';

type Folder = {
  path: string;
  /** Empty at a root. */
  parent: string;
  /** Its folders and its installers. */
  entries: FileInfo[];
  loading: boolean;
  error: string | null;
};

export type InstallerFolder = Folder & { open: (path: string) => void };

const AT_FIRST: Folder = { path: HOME, parent: '', entries: [], loading: false, error: null };

export function useInstallerFolder(
  client: BorrowedClient | null,
  visible: boolean,
): InstallerFolder {
  const t = useTexts();
  const [folder, setFolder] = useState(AT_FIRST);
  const [listings] = useState(() => new Epoch());
  const change = (part: Partial<Folder>) => setFolder((now) => ({ ...now, ...part }));

  const list = async (path: string) => {
    const files = client?.getFileTransfer();
    if (!files) return change({ error: t('appInstall.hostUnavailable') });
    const isLatest = listings.begin();
    change({ loading: true, error: null });
    const { result, error } = await outcomeOf(() => files.listRemote(path));
    if (!isLatest()) return;
    if (!result) return change({ loading: false, entries: [], error });
    const wanted = result.items.filter((entry) => entry.is_directory || isInstallerFile(entry));
    const entries = sortFiles(wanted, 'name', 'asc');
    change({ loading: false, path: result.path, parent: result.parent_path ?? '', entries });
  };

  const goHome = useEffectEvent(() => list(HOME));
  useEffect(() => {
    if (visible) void goHome();
  }, [visible]);

  return { ...folder, open: (path) => void list(path) };
}
