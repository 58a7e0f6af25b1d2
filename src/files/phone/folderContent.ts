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
const ASKING_FOR_KINDS_MS = 10_000;
const MEASURING_MS = 3000;

type Content = Pick<DirectoryListing, 'items' | 'total_files' | 'total_folders'>;

/** Keeps long work from holding the app still, and knows when it has gone on for too long. */
class Pace {
  readonly #endsAt: number;
  #restedAt = performance.now();

  constructor(limitMs: number) {
    this.#endsAt = this.#restedAt + limitMs;
  }

  get isOver(): boolean {
    return performance.now() >= this.#endsAt;
  }

  async step(): Promise<void> {
    if (performance.now() - this.#restedAt < SLICE_MS) return;
    await rest();
    this.#restedAt = performance.now();
  }
}

/** Finds out which entries are folders, where their list didn't tell. The last of very many are judged by
 * their names. */
export async function withKinds<Listed extends Entry & { name: string }>(
  entries: Listed[],
): Promise<(Listed & { isDirectory: boolean })[]> {
  const pace = new Pace(ASKING_FOR_KINDS_MS);
  const isDirectory = ({ name, uri }: Listed) => {
    if (namesItsKind(name)) return false;
    return pace.isOver ? extOf(name) === '' : isFolder(uri);
  };
  const known = [];
  for (const entry of entries) {
    await pace.step();
    known.push({ ...entry, isDirectory: entry.isDirectory ?? (await isDirectory(entry)) });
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
async function measured(entries: FileInfo[]): Promise<FileInfo[]> {
  const pace = new Pace(MEASURING_MS);
  const items: FileInfo[] = [];
  for (const entry of entries) {
    await pace.step();
    if (entry.is_directory || pace.isOver) {
      items.push(entry);
    } else {
      const { isDirectory, size, modificationTimeSec } = await fileInfo(entry.path);
      items.push({ ...entry, is_directory: isDirectory, size, modified: modificationTimeSec });
    }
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
  // Cameras name their photos by date: what a viewer wants to see first is measured first.
  const named = sortFiles(kept, 'name', sortDir);
  const looksAt = sortKey === 'name' ? MOST_LISTED : named.length;
  const known = [...(await measured(named.slice(0, looksAt))), ...named.slice(looksAt)];
  const folders = known.filter((entry) => entry.is_directory);
  const files = known.filter((entry) => !entry.is_directory);
  // A phone compares names slowly: those of the files are in order already.
  const ordered =
    sortKey === 'name'
      ? [...sortFiles(folders, sortKey, sortDir), ...files]
      : sortFiles(known, sortKey, sortDir);
  return {
    items: ordered.slice(0, MOST_LISTED),
    total_files: files.length,
    total_folders: folders.length,
  };
}
