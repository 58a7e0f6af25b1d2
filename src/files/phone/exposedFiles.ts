// What a viewer may see of this phone: exactly one tree, the folder that the owner shares or else the
// app's own. It is looked up anew for every command, so a change holds from the next one on.
import {
  type DirectoryListing,
  type FileInfo,
  type ListingQuery,
  sortFiles,
} from '../engine/listing';
import { appFolder, ensureSharedRoot } from './appFolder';
import { extOf, withoutFinalSlash } from './fileNames';
import { isUnderSafRoot, safDisplayName } from './safAddress';
import { copySafToTemp, getSharedDir, listSafDirectory, shareRefusal } from './sharedFolder';
import { fileInfo, listDirectory, nomDepuisUri } from './storage';

const FILE_SCHEME = 'file:///';

/** A file to send; a shared document is read from a copy, which the caller deletes. */
type ExposedFile = { info: FileInfo; copyUri?: string };

export async function exposedRoot(): Promise<string> {
  return (await getSharedDir()) ?? ensureSharedRoot();
}

/** The empty path lists the root. */
export async function listExposed(path: string): Promise<DirectoryListing> {
  const shared = await getSharedDir();
  return shared ? listSafDirectory(path || shared, shared) : listAppFolder(path);
}

export function appliquerCriteres(
  listing: DirectoryListing,
  query: ListingQuery,
): DirectoryListing {
  const filter = query.filter?.trim().toLowerCase() ?? '';
  const kept = listing.items.filter(({ name }) => name.toLowerCase().includes(filter));
  return { ...listing, ...counted(sortFiles(kept, query.sortKey, query.sortDir)) };
}

export async function openExposed(path: string): Promise<ExposedFile> {
  const shared = await getSharedDir();
  if (!(shared ? isUnderSafRoot(path, shared) : isUnderRoot(path)))
    throw shareRefusal(path, shared);
  if (!shared) {
    const info = await toFileInfo(path);
    if (!info || info.is_directory) throw new Error('Fichier introuvable');
    return { info };
  }
  const { tempUri, size } = await copySafToTemp(path);
  const name = safDisplayName(path);
  return { info: { ...fileNamed(name), path, size, is_readonly: true }, copyUri: tempUri };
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

async function listAppFolder(path: string): Promise<DirectoryListing> {
  const root = await ensureSharedRoot();
  const folder = withoutFinalSlash(path || root);
  const depth = depthInRoot(`${folder}/`);
  if (depth === null) throw shareRefusal(path, null);
  const entries = await listDirectory(`${folder}/`);
  const items = await Promise.all(entries.map(({ uri }) => toFileInfo(uri)));
  return {
    path: `${folder}/`,
    parent_path: depth === 0 ? null : folder.slice(0, folder.lastIndexOf('/') + 1),
    ...counted(sortFiles(items.filter((item) => item !== null))),
  };
}

function counted(items: FileInfo[]) {
  const folders = items.filter((item) => item.is_directory).length;
  return { items, total_files: items.length - folders, total_folders: folders };
}

function fileNamed(name: string): Omit<FileInfo, 'path' | 'size'> {
  return {
    name,
    is_directory: false,
    modified: 0,
    is_hidden: name.startsWith('.'),
    is_system: false,
    is_readonly: false,
    extension: extOf(name) || null,
  };
}

async function toFileInfo(uri: string): Promise<FileInfo | null> {
  const { exists, isDirectory, size, modificationTimeSec } = await fileInfo(uri);
  if (!exists) return null;
  const path = withoutFinalSlash(uri);
  const file = { ...fileNamed(nomDepuisUri(uri)), path, size, modified: modificationTimeSec };
  return isDirectory ? { ...file, path: `${path}/`, is_directory: true, extension: null } : file;
}
