// The entries of one of the phone's folders, as a viewer asked for them. In a folder that its user chose,
// a file's size and date cost some fifteen questions to another process, during which the app stands
// still: they are asked only where needed, a few at a time, and for some seconds at most.
import { isFolder, rest } from '#/platform/storage/disk';
import type { Entry } from '#/platform/storage/diskTypes';
import {
  type DirectoryListing,
  type FileInfo,
  type ListingQuery,
  sortFiles,
} from '../engine/listing';
import { extOf, namesItsKind } from './fileNames';
import { fileInfo } from './storage';

/** More don't fit into the one message that carries a listing. */
const MOST_LISTED = 1000;
const SLICE_MS = 12;
/** The viewer waits for twenty seconds. */
const MEASURING_MS = 3000;

type Content = Pick<DirectoryListing, 'items' | 'total_files' | 'total_folders'>;

/** Keeps long work from holding the app still. */
class Pace {
  #restedAt = performance.now();

  async step(): Promise<void> {
    if (performance.now() - this.#restedAt < SLICE_MS) return;
    await rest();
    this.#restedAt = performance.now();
  }
}

/** Finds out which entries are folders, where their list didn't tell. */
export async function withKinds<Listed extends Entry & { name: string }>(
  entries: Listed[],
): Promise<(Listed & { isDirectory: boolean })[]> {
  const pace = new Pace();
  const known = [];
  for (const entry of entries) {
    await pace.step();
    const isDirectory =
      entry.isDirectory ?? (!namesItsKind(entry.name) && (await isFolder(entry.uri)));
    known.push({ ...entry, isDirectory });
  }
  return known;
}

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

/** Measures the files one after the other, until the time is up. */
async function measure(entries: FileInfo[]): Promise<{ known: FileInfo[]; unknown: FileInfo[] }> {
  const pace = new Pace();
  const endsAt = performance.now() + MEASURING_MS;
  const known: FileInfo[] = [];
  const unknown: FileInfo[] = [];
  for (const entry of entries) {
    await pace.step();
    if (entry.is_directory) known.push(entry);
    else if (performance.now() >= endsAt) unknown.push(entry);
    else {
      const { isDirectory, size, modificationTimeSec } = await fileInfo(entry.path);
      known.push({ ...entry, is_directory: isDirectory, size, modified: modificationTimeSec });
    }
  }
  return { known, unknown };
}

/** Filters, orders and completes entries of which only the names are known. */
export async function appliquerCriteres(
  entries: FileInfo[],
  { filter = '', sortKey = 'name', sortDir }: ListingQuery,
): Promise<Content> {
  const wanted = filter.trim().toLowerCase();
  const kept = entries.filter(({ name }) => name.toLowerCase().includes(wanted));
  // Cameras name their photos by date: what a viewer wants to see first is measured first.
  const named = sortFiles(kept, 'name', sortDir);
  const { known, unknown } = await measure(
    sortKey === 'name' ? named.slice(0, MOST_LISTED) : named,
  );
  const items = [...sortFiles(known, sortKey, sortDir), ...unknown].slice(0, MOST_LISTED);
  const folders = kept.filter((entry) => entry.is_directory).length;
  return { items, total_files: kept.length - folders, total_folders: folders };
}
