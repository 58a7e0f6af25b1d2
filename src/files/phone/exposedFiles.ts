// What a viewer may see of this phone: exactly one tree, the folder that the owner shares or else the
// app's own. It is looked up anew for every command, so a change holds from the next one on.
import type { Reader } from '#/platform/storage/diskTypes';
import type { DirectoryListing, FileInfo, ListingQuery } from '../engine/listing';
import { appFolder, ensureSharedRoot } from './appFolder';
import { withoutFinalSlash } from './fileNames';
import { appliquerCriteres, entryNamed } from './folderContent';
import { isUnderSafRoot } from './safAddress';
import {
  describeDocument,
  getSharedDir,
  listSafDirectory,
  openDocument,
  shareRefusal,
} from './sharedFolder';
import { fileInfo, listDirectory, nomDepuisUri } from './storage';

const FILE_SCHEME = 'file:///';

/** A file to send; a shared document is held open for it, and the caller closes it. */
type ExposedFile = { info: FileInfo; reader?: Reader };

export async function getExposedRoot(): Promise<string> {
  return (await getSharedDir()) ?? ensureSharedRoot();
}

/** The empty path lists the root. */
export async function listExposed(path: string, query: ListingQuery): Promise<DirectoryListing> {
  const shared = await getSharedDir();
  return shared ? listSafDirectory(path || shared, shared, query) : listAppFolder(path, query);
}

export async function openExposed(path: string): Promise<ExposedFile> {
  const shared = await getSharedDir();
  if (!(shared ? isUnderSafRoot(path, shared) : isUnderRoot(path)))
    throw shareRefusal(path, shared);
  if (shared) {
    const reader = await openDocument(path);
    return { info: { ...describeDocument(path), size: reader.size }, reader };
  }
  const { exists, isDirectory, size, modificationTimeSec: modified } = await fileInfo(path);
  if (!exists || isDirectory) throw new Error('Fichier introuvable');
  return { info: { ...entryNamed(nomDepuisUri(path), path), size, modified } };
}

/**
 * The segments of a path as the file system will read them, or null where readers of addresses
 * disagree: they drop control characters and outer blanks, cut at "?" and "#", and take "\" for "/".
 */
function plainSegments(path: string): string[] | null {
  if (!path.startsWith(FILE_SCHEME) || /[\\?#]| $/.test(path)) return null;
  const written = withoutFinalSlash(path.slice(FILE_SCHEME.length)).split('/');
  const segments: string[] = [];
  try {
    for (const segment of written.map(decodeURIComponent)) {
      if (segment === '' || /[/\p{Cc}]/u.test(segment)) return null;
      if (segment === '..') segments.pop();
      else if (segment !== '.') segments.push(segment);
    }
  } catch {
    return null;
  }
  return segments;
}

/** How deep a path lies in the app's folder, or null when it lies outside. */
function depthInRoot(path: string): number | null {
  const root = plainSegments(appFolder());
  const segments = plainSegments(path);
  if (!root || !segments || root.some((name, at) => segments[at] !== name)) return null;
  return segments.length - root.length;
}

const isUnderRoot = (path: string): boolean => depthInRoot(path) !== null;

async function listAppFolder(path: string, query: ListingQuery): Promise<DirectoryListing> {
  const root = await ensureSharedRoot();
  const folder = withoutFinalSlash(path || root);
  const depth = depthInRoot(`${folder}/`);
  if (depth === null) throw shareRefusal(path, null);
  const entries = await listDirectory(`${folder}/`);
  const named = entries.map(({ name, uri, isDirectory }) =>
    entryNamed(name, uri, isDirectory === true),
  );
  return {
    path: `${folder}/`,
    parent_path: depth === 0 ? null : folder.slice(0, folder.lastIndexOf('/') + 1),
    ...(await appliquerCriteres(named, query)),
  };
}
