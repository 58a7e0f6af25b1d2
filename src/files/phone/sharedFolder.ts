// The one folder that the phone's owner shows to viewers: its choice, its listing, and the refusal of
// every path outside it.
import { openReader } from '#/platform/storage/disk';
import type { Reader } from '#/platform/storage/diskTypes';
import { SHARE_CHANGED_CODE, SHARE_STOPPED_CODE } from '../engine/errors';
import type { DirectoryListing, FileInfo, ListingQuery } from '../engine/listing';
import { ChosenFolder } from './ChosenFolder';
import { fileIo } from './fileIo';
import { nomSurPourChemin, splitName, withoutFinalSlash } from './fileNames';
import { appliquerCriteres, entryNamed, withKinds } from './folderContent';
import { isSafUri, isUnderSafRoot, safDisplayName, safParent } from './safAddress';
import { discard, fileInfo, listDirectory, scratchDirectory } from './storage';

const SHARE_CHANGED_MESSAGE = `[${SHARE_CHANGED_CODE}] Le dossier partagé a changé sur l'appareil`;
export const SHARE_STOPPED_MESSAGE = `[${SHARE_STOPPED_CODE}] Le partage de fichiers a été arrêté sur l'appareil`;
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

export function describeDocument(uri: string, isDirectory = false): FileInfo {
  const path = withoutFinalSlash(uri);
  return { ...entryNamed(safDisplayName(path), path, isDirectory), is_readonly: true };
}

export async function listSafDirectory(
  path: string,
  root: string,
  query: ListingQuery = {},
): Promise<DirectoryListing> {
  if (!isUnderSafRoot(path, root)) throw shareRefusal(path, root);
  const entries = await withKinds(await listDirectory(path));
  const named = entries.map(({ uri, isDirectory }) => describeDocument(uri, isDirectory));
  return { path, parent_path: safParent(path, root), ...(await appliquerCriteres(named, query)) };
}

/** A document that can't be read from the middle is read from a copy, which goes with the reader. */
export async function openDocument(uri: string): Promise<Reader> {
  const inPlace = await openReader(uri);
  if (inPlace) return inPlace;
  const { tempUri } = await copySafToTemp(uri);
  const copy = await openReader(tempUri);
  if (!copy) throw new Error('Fichier introuvable');
  const close = async () => {
    await copy.close();
    await discard(tempUri);
  };
  return { ...copy, close };
}

/** The caller deletes the copy. */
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
