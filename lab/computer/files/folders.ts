// What a viewer may ask about folders: what is in them, and for a new one.
import { asText, type JsonObject } from '../../../src/common/json.ts';
import type { Entry, FileTree, Folder } from '../inside/FileTree.ts';

const HOME = 'C:\\Users\\Robin';
export const DOWNLOADS = `${HOME}\\Downloads`;

/** A listing travels as one message, and a data channel carries none above 256 KiB. */
const LISTING_BYTES = 255_000;
/**
 * The ending keeps the match to whole names: "C:\Windows" and "C:\Windows\System32" match,
 * "C:\Windows.old" does not.
 */
const SYSTEM_FOLDER = /^c:\\(windows|program files)(\\|$)/i;
const SYSTEM_FILE = /\.sys$|^desktop\.ini$/i;

/** Why the computer doesn't do what a viewer asks; the codes are those of "mkdirerr". */
export class FileRefusal extends Error {
  readonly code: 'exists' | 'invalid_name' | 'invalid_parent' | 'denied';

  constructor(code: FileRefusal['code'], message: string) {
    super(message);
    this.code = code;
  }
}

/**
 * A drive's path ends in a backslash and a folder's does not; dropping it first gives "D:\New" and
 * not "D:\\New".
 */
export const within = (folder: string, name: string) => `${folder.replace(/\\$/, '')}\\${name}`;

function folderAt(disk: FileTree, asked: string): { folder: Folder; path: string } {
  const path = disk.resolve(HOME, asked);
  const folder = disk.find(path);
  // The path is given back in the disk's own spelling, so "d:\scans" becomes "D:\Scans" in answers
  // and in the paths built on it.
  if (folder?.kind === 'folder') return { folder, path: disk.trueName(path) };
  throw new FileRefusal('invalid_parent', `There is no folder "${asked}".`);
}

/** The folder in which something of this name may be made. */
export function roomFor(disk: FileTree, parent: string, name: string) {
  const found = folderAt(disk, parent);
  // Besides separators and control characters, this refuses a final dot or space and the device
  // names, with or without an extension: "con.txt" is refused, "console" passes. The empty name
  // matches nothing here and is tested apart.
  const isForbidden = /[\\/:*?"<>|\p{Cc}]|[. ]$|^(con|prn|aux|nul|com\d|lpt\d)(\.|$)/iu.test(name);
  if (name === '' || name.length > 255 || isForbidden) {
    throw new FileRefusal('invalid_name', `"${name}" cannot be a name here.`);
  }
  if (SYSTEM_FOLDER.test(found.path)) throw new FileRefusal('denied', 'Access is denied.');
  return found;
}

export function makeFolder(disk: FileTree, parent: string, name: string): string {
  const path = within(roomFor(disk, parent, name).path, name);
  if (!disk.makeFolder(path)) throw new FileRefusal('exists', `"${name}" is there already.`);
  return path;
}

/**
 * An extension needs a character before its dot: "March.pdf" gives "pdf", ".env" gives null.
 * Folders have size 0 and no extension.
 */
function describe(entry: Entry, path: string) {
  const { name } = entry;
  const isFile = entry.kind === 'file';
  return {
    name,
    path,
    is_directory: !isFile,
    size: isFile ? entry.size : 0,
    modified: Math.floor(entry.modified.getTime() / 1000),
    is_hidden: name === 'AppData' || name.startsWith('.'),
    is_system: SYSTEM_FILE.test(name),
    is_readonly: SYSTEM_FOLDER.test(path),
    extension: (isFile && /.\.([^.]+)$/.exec(name)?.[1]?.toLowerCase()) || null,
  };
}

type Item = ReturnType<typeof describe>;

function order(key: unknown, isDescending: boolean): (a: Item, b: Item) => number {
  const names = new Intl.Collator('en', { numeric: true, sensitivity: 'base' });
  const direction = isDescending ? -1 : 1;
  return (a, b) => {
    // Folders stay ahead of files in both directions, so this comes before direction is applied.
    if (a.is_directory !== b.is_directory) return a.is_directory ? -1 : 1;
    const byName = names.compare(a.name, b.name);
    if (key !== 'size' && key !== 'modified') return direction * byName;
    // Equal sizes or times fall back to the name, ascending even in a descending list. Folders all
    // have size 0 and so end up by name.
    return direction * (a[key] - b[key]) || byName;
  };
}

function listing(path: string, parent: string | null, all: Item[]) {
  const items: Item[] = [];
  let bytes = 0;
  for (const item of all) {
    // The extra byte is the comma between items. Counting bytes rather than characters matters for
    // names beyond ASCII.
    bytes += Buffer.byteLength(JSON.stringify(item)) + 1;
    if (bytes > LISTING_BYTES) break;
    items.push(item);
  }
  // Counted over all matches, so a viewer can tell that the items were cut short.
  const folders = all.filter((item) => item.is_directory).length;
  const totals = { total_files: all.length - folders, total_folders: folders };
  return { path, parent_path: parent, items, ...totals };
}

export function list(disk: FileTree, request: JsonObject) {
  const asked = asText(request.path) ?? '';
  if (asked === ':drives:') {
    const drives = disk.drives.map((drive) => describe(drive, `${drive.name}\\`));
    return listing(asked, null, drives);
  }
  const { folder, path } = folderAt(disk, asked || HOME);
  const wanted = (asText(request.filter) ?? '').toLowerCase();
  const items = folder.entries
    .filter(({ name }) => name.toLowerCase().includes(wanted))
    .map((entry) => describe(entry, within(path, entry.name)))
    .sort(order(request.sortKey, request.sortDir === 'desc'));
  // Going up from a drive's root gives the same path again, which is how the root is known to have
  // no parent.
  const parent = disk.resolve(path, '..');
  return listing(path, parent === path ? null : parent, items);
}
