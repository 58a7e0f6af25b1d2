// Asks the host for a new folder, and finds it in the listing that follows.
import type { TextKey, Translate } from '#/i18n/i18n';
import { MkdirError, type MkdirErrorCode } from '../engine/errors';
import type { FileTransferChannel } from '../engine/FileTransferChannel';
import { type DirectoryListing, type FileInfo, isListingSentinel } from '../engine/listing';

/**
 * Creates a folder through the channel, reloads its parent and returns the new entry, so that the
 * caller can work with it. Failures come back as values with a translated message rather than as
 * exceptions, sorted by whether another name could help. The state of the button that leads here
 * is worked out separately from the place being shown.
 */
const MKDIR_ERROR_TEXTS: Record<MkdirErrorCode, TextKey> = {
  exists: 'files.newFolderErrExists',
  invalid_name: 'files.newFolderErrInvalidName',
  invalid_parent: 'files.newFolderErrInvalidParent',
  denied: 'files.newFolderErrDenied',
  no_reply: 'files.newFolderErrNoReply',
  unsupported: 'files.newFolderErrUnsupported',
  io: 'files.newFolderErrIo',
};

type FolderRequest = {
  ft: FileTransferChannel | null;
  parent: string;
  name: string;
  reload: (path: string) => Promise<DirectoryListing | null>;
  t: Translate;
};

type FolderCreation =
  | { kind: 'created'; created: FileInfo | null }
  /** A "nameError" is one that the user can mend in the dialog. */
  | { kind: 'nameError' | 'error'; message: string };

/** The host may spell the new path otherwise than its listing does. */
function findCreatedFolder(items: FileInfo[], name: string, path: string): FileInfo | null {
  // Files are left out first, then the surest match wins: the exact path, the exact name, and last
  // the name regardless of case. An exact match is thus preferred where two folders differ only in
  // case.
  const folders = items.filter((item) => item.is_directory);
  return (
    folders.find((folder) => folder.path === path) ??
    folders.find((folder) => folder.name === name) ??
    folders.find((folder) => folder.name.toLowerCase() === name.toLowerCase()) ??
    null
  );
}

export async function createRemoteFolder(request: FolderRequest): Promise<FolderCreation> {
  const { ft, parent, name, reload, t } = request;
  if (!ft) return { kind: 'error', message: t(MKDIR_ERROR_TEXTS.io) };
  try {
    const path = await ft.makeRemoteDir(parent, name);
    const listing = await reload(parent);
    // Without a listing, or without a match in it, the result is still `created`, with null for
    // the entry: the host has already made the folder.
    return { kind: 'created', created: findCreatedFolder(listing?.items ?? [], name, path) };
  } catch (failure) {
    // Anything other than a `MkdirError`, including a throw from `reload`, is told as `io`.
    const code = failure instanceof MkdirError ? failure.code : 'io';
    const isNameError = code === 'exists' || code === 'invalid_name';
    return { kind: isNameError ? 'nameError' : 'error', message: t(MKDIR_ERROR_TEXTS[code]) };
  }
}

export function newFolderButtonState(place: {
  hostIsAndroid: boolean;
  loading: boolean;
  remotePath: string;
}): 'hidden' | 'disabled' | 'enabled' {
  // An Android host hides the button altogether, even while loading; the other conditions only
  // disable it.
  if (place.hostIsAndroid) return 'hidden';
  return place.loading || isListingSentinel(place.remotePath) ? 'disabled' : 'enabled';
}
