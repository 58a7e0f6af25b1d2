// A host's folders as they travel on the file channel, and the order in which they are shown.
import { asList, asNumber, asObject, asText } from '#/common/json';
import { plainName } from '#/common/plainName';

export type FileInfo = {
  name: string;
  /** In the host's own syntax. */
  path: string;
  is_directory: boolean;
  size: number;
  /** Seconds since the epoch; 0 or less when unknown. */
  modified: number;
  is_hidden: boolean;
  is_system: boolean;
  is_readonly: boolean;
  /** In lower case, without the dot. */
  extension: string | null;
};

export type DirectoryListing = {
  path: string;
  parent_path: string | null;
  /** Fewer than the totals say when the host caps a large folder. */
  items: FileInfo[];
  total_files: number;
  total_folders: number;
};

export type SortKey = 'name' | 'modified' | 'size';
type SortDir = 'asc' | 'desc';
export type ListingQuery = { filter?: string; sortKey?: SortKey; sortDir?: SortDir };

/** Asks for the host's roots in place of a folder. The empty path asks for its home folder. */
export const DRIVES_PATH = ':drives:';

/** No file was changed in the year 33658: a time from here on is counted in milliseconds. */
const MILLISECONDS_FROM = 1e12;

export function isListingSentinel(path: string): boolean {
  return path.trim() === '' || /^:[\w-]+:$/.test(path);
}

export function isHiddenEntry(entry: FileInfo): boolean {
  return entry.is_hidden || entry.is_system;
}

/** A phone measures only the first files of a large folder. */
export function isUnmeasured({ is_directory, size, modified }: FileInfo): boolean {
  return !is_directory && size === 0 && modified <= 0;
}

/** A sorted copy, folders first whatever the direction. By size or time, what has none comes last. */
export function sortFiles(
  entries: readonly FileInfo[],
  key: SortKey = 'name',
  direction: SortDir = 'asc',
): FileInfo[] {
  const names = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });
  const factor = direction === 'asc' ? 1 : -1;
  return [...entries].sort((a, b) => {
    if (a.is_directory !== b.is_directory) return a.is_directory ? -1 : 1;
    if (key === 'name') return factor * names.compare(a.name, b.name);
    if (isUnmeasured(a) !== isUnmeasured(b)) return isUnmeasured(a) ? 1 : -1;
    const difference = key === 'size' && a.is_directory ? 0 : a[key] - b[key];
    return factor * difference || names.compare(a.name, b.name);
  });
}

export function readListing(value: unknown): DirectoryListing | undefined {
  const listing = asObject(value);
  const path = asText(listing?.path);
  const items = asList(listing?.items);
  if (!listing || path === undefined || !items) return undefined;
  return {
    path,
    parent_path: asText(listing.parent_path) ?? null,
    items: items.flatMap((item) => readFileInfo(item) ?? []),
    total_files: asNumber(listing.total_files) ?? 0,
    total_folders: asNumber(listing.total_folders) ?? 0,
  };
}

function readFileInfo(value: unknown): FileInfo | undefined {
  const entry = asObject(value);
  const name = asText(entry?.name);
  const path = asText(entry?.path);
  if (!entry || name === undefined || path === undefined) return undefined;
  const modified = asNumber(entry.modified) ?? 0;
  return {
    name: plainName(name),
    path,
    is_directory: entry.is_directory === true,
    size: asNumber(entry.size) ?? 0,
    modified: modified >= MILLISECONDS_FROM ? Math.floor(modified / 1000) : modified,
    is_hidden: entry.is_hidden === true,
    is_system: entry.is_system === true,
    is_readonly: entry.is_readonly === true,
    extension: asText(entry.extension) ?? null,
  };
}
