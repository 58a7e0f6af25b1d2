// The entries of one of the phone's folders, as a viewer asked for them. A file's size and date cost
// several questions to Android, during which the app stands still: they are asked only where needed,
// and a few at a time.
import { sleep } from '#/common/sleep';
import { isAppActive, onAppActiveChange } from '#/platform/device/appState';
import {
  type DirectoryListing,
  type FileInfo,
  type ListingQuery,
  sortFiles,
} from '../engine/listing';
import { extOf } from './fileNames';
import { fileInfo } from './storage';

/** More don't fit into the one message that carries a listing. */
const MOST_LISTED = 1000;
const SLICE_MS = 12;

type Content = Pick<DirectoryListing, 'items' | 'total_files' | 'total_folders'>;

/** What an entry's name and address alone tell of it. */
export function entryNamed(name: string, path: string, isDirectory = false): FileInfo {
  return {
    name,
    path,
    is_directory: isDirectory,
    size: 0,
    modified: 0,
    is_hidden: name.startsWith('.'),
    is_system: false,
    is_readonly: false,
    extension: (!isDirectory && extOf(name)) || null,
  };
}

/** A shared phone is mostly in another app, and there Android runs no timer that would end a rest. */
async function letScreenDraw(): Promise<void> {
  if (!isAppActive()) return;
  const inFront = new AbortController();
  const stopWatching = onAppActiveChange(() => inFront.abort());
  await sleep(0, inFront.signal);
  stopWatching();
}

async function measured(entries: FileInfo[]): Promise<FileInfo[]> {
  const items: FileInfo[] = [];
  let restedAt = Date.now();
  for (const entry of entries) {
    if (Date.now() - restedAt >= SLICE_MS) {
      await letScreenDraw();
      restedAt = Date.now();
    }
    const facts = entry.is_directory ? null : await fileInfo(entry.path);
    items.push({ ...entry, size: facts?.size ?? 0, modified: facts?.modificationTimeSec ?? 0 });
  }
  return items;
}

/** Filters, orders and completes entries of which only the names are known. */
export async function appliquerCriteres(
  entries: FileInfo[],
  { filter = '', sortKey = 'name', sortDir }: ListingQuery,
): Promise<Content> {
  const wanted = filter.trim().toLowerCase();
  const kept = entries.filter(({ name }) => name.toLowerCase().includes(wanted));
  const first = (all: FileInfo[]) => sortFiles(all, sortKey, sortDir).slice(0, MOST_LISTED);
  const items = sortKey === 'name' ? await measured(first(kept)) : first(await measured(kept));
  const folders = kept.filter((entry) => entry.is_directory).length;
  return { items, total_files: kept.length - folders, total_folders: folders };
}
