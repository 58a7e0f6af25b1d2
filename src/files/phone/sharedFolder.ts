// The one folder that the phone's owner shows to viewers: its choice, its listing, and the refusal of
// every path outside it.
import type { DirectoryListing, FileInfo } from '../engine/listing';
import { ChosenFolder } from './ChosenFolder';
import { fileIo } from './fileIo';
import { extOf, nomSurPourChemin, splitName, withoutFinalSlash } from './fileNames';
import { isSafUri, isUnderSafRoot, safDisplayName, safParent } from './safAddress';
import { type DirectoryEntry, discard, fileInfo, listDirectory, scratchDirectory } from './storage';

const SHARE_CHANGED_MESSAGE = "[share_changed] Le dossier partagé a changé sur l'appareil";
const SHARE_STOPPED_MESSAGE = "[share_stopped] Le partage de fichiers a été arrêté sur l'appareil";
const OUTSIDE_SHARE_MESSAGE = 'Accès refusé (hors du dossier partagé)';

const sharedFolder = new ChosenFolder('.zqr_shared_config.json', 'sharedDir');
let readCopies = 0;

export const getSharedDir = sharedFolder.get;
export const changeSharedDir = sharedFolder.change;
export const clearSharedDir = sharedFolder.clear;

/** `root` is the tree that is shared now, or null while the app's own folder is. */
export function shareRefusal(path: string, root: string | null): Error {
  if (!isSafUri(path)) return new Error(OUTSIDE_SHARE_MESSAGE);
  return new Error(root === null ? SHARE_STOPPED_MESSAGE : SHARE_CHANGED_MESSAGE);
}

async function describeEntry({ uri, isDirectory }: DirectoryEntry): Promise<FileInfo> {
  const path = withoutFinalSlash(uri);
  const name = safDisplayName(path);
  const file = isDirectory ? null : await fileInfo(path);
  return {
    name,
    path,
    is_directory: isDirectory,
    size: file?.size ?? 0,
    modified: file?.modificationTimeSec ?? 0,
    is_hidden: name.startsWith('.'),
    is_system: false,
    is_readonly: true,
    extension: (file && extOf(name)) || null,
  };
}

export async function listSafDirectory(path: string, root: string): Promise<DirectoryListing> {
  if (!isUnderSafRoot(path, root)) throw shareRefusal(path, root);
  const items = await Promise.all((await listDirectory(path)).map(describeEntry));
  const { compare } = new Intl.Collator();
  items.sort((a, b) => Number(b.is_directory) - Number(a.is_directory) || compare(a.name, b.name));
  const folders = items.filter((item) => item.is_directory).length;
  return {
    path,
    parent_path: safParent(path, root),
    items,
    total_files: items.length - folders,
    total_folders: folders,
  };
}

/** A document may not be readable from the middle; its copy is. The caller deletes the copy. */
export async function copySafToTemp(uri: string): Promise<{ tempUri: string; size: number }> {
  const { extension } = splitName(safDisplayName(uri));
  readCopies = (readCopies + 1) % 0x10000;
  const name = `zqr_dl_${Date.now().toString(36)}_${readCopies}`;
  const tempUri = scratchDirectory() + name + (extension && nomSurPourChemin(extension));
  try {
    await fileIo().copyFromUri(uri, tempUri);
  } catch (error) {
    await discard(tempUri);
    throw error;
  }
  const copy = await fileInfo(tempUri);
  if (!copy.exists) throw new Error('Fichier introuvable');
  return { tempUri, size: copy.size };
}
