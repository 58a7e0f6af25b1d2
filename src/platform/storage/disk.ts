// The phone's files by their addresses: "file://" for the app's own, "content://" for the documents
// of a folder that the user chose. Whatever cannot be done rejects; what is written or copied, with a
// reason for the user.
import { Directory, File, FileMode, Paths } from 'expo-file-system';
import { getFreeDiskStorageAsync, StorageAccessFramework } from 'expo-file-system/legacy';
import { EncodedBytes } from '#/common/binary';
import {
  type Bytes,
  type DiskSpace,
  type Entry,
  type EntryFacts,
  NO_SPACE_LEFT,
  type Reader,
  type Writer,
} from './diskTypes';

/** The phone's own storage, whose folders can be read without holding the app still. */
const STORAGE_PROVIDER = 'content://com.android.externalstorage.documents/';
/** Whoever else offers documents may fetch one from far away while it is opened, and the app stands still
 * for as long. */
const ON_THIS_PHONE =
  /^(file:|content:\/\/com\.android\.(externalstorage|providers\.(downloads|media))\.documents\/)/;
const COPY_BLOCK_BYTES = 1024 * 1024;
const FOLDER_GONE = 'Dossier introuvable';

const NOT_WRITTEN = 'Écriture du fichier impossible';
const NOT_COPIED = 'Copie du fichier impossible';
const FULL = /ENOSPC|No space left|EDQUOT|Disk quota/;
/** With less than that, the phone is full whatever the library says. */
const LEAST_ROOM_BYTES = 1024 * 1024;

export const documentFolder = (): string => Paths.document.uri;
export const cacheFolder = (): string => Paths.cache.uri;

export function space(): DiskSpace {
  return { freeBytes: Paths.availableDiskSpace, totalBytes: Paths.totalDiskSpace };
}

/** The library tells a failure in a paragraph for developers, with the calls that led to it. */
async function forUser<Value>(reason: string, work: () => Promise<Value>): Promise<Value> {
  try {
    return await work();
  } catch (failure) {
    const isFull = FULL.test(String(failure)) || space().freeBytes < LEAST_ROOM_BYTES;
    throw new Error(isFull ? NO_SPACE_LEFT : reason, { cause: failure });
  }
}

/** Lets touches and messages have their turn between questions that hold the app still. A timer would
 * stand still in the background. */
export async function rest(): Promise<void> {
  await getFreeDiskStorageAsync();
}

/** Null where nothing exists. */
export async function facts(uri: string): Promise<EntryFacts | null> {
  const file = new File(uri);
  if (file.exists) {
    return { isDirectory: false, size: file.size, modifiedMs: file.lastModified ?? 0 };
  }
  return new Directory(uri).exists ? { isDirectory: true, size: 0, modifiedMs: 0 } : null;
}

export async function isFolder(uri: string): Promise<boolean> {
  return new Directory(uri).exists;
}

export async function makeFolder(uri: string): Promise<void> {
  new Directory(uri).create({ intermediates: true, idempotent: true });
}

export async function list(uri: string): Promise<Entry[]> {
  if (uri.startsWith(STORAGE_PROVIDER)) {
    const addresses = await StorageAccessFramework.readDirectoryAsync(uri).catch(() => null);
    if (!addresses) throw new Error(FOLDER_GONE);
    return addresses.map((address) => ({ uri: address, isDirectory: null }));
  }
  const folder = new Directory(uri);
  // The platform lists a folder that is gone, or no longer granted, as an empty one.
  if (!folder.exists) throw new Error(FOLDER_GONE);
  return folder.list().map(({ uri }) => ({ uri, isDirectory: uri.endsWith('/') }));
}

export async function readAsText(uri: string): Promise<string> {
  return new File(uri).text();
}

export async function readAsBase64(uri: string): Promise<string> {
  return new File(uri).base64();
}

export async function read(uri: string, offset: number, length: number): Promise<Bytes> {
  const handle = new File(uri).open(FileMode.ReadOnly);
  try {
    handle.offset = offset;
    return await handle.readBytes(length);
  } finally {
    handle.close();
  }
}

/** Null for a document that has to be copied first: one of a cloud, or one that can only be read from
 * start to end. What a file grows by while it is read is left out. */
export async function openReader(uri: string): Promise<Reader | null> {
  if (!ON_THIS_PHONE.test(uri)) return null;
  const handle = new File(uri).open(FileMode.ReadOnly);
  const size = handle.size ?? 0;
  try {
    handle.offset = size;
  } catch {
    handle.close();
    return null;
  }
  return {
    size,
    async read(offset, length) {
      handle.offset = offset;
      return handle.readBytes(Math.min(length, Math.max(0, size - offset)));
    },
    close: async () => handle.close(),
  };
}

/** Creates or empties the file; with `keep`, goes on at the end of one that has exactly that length. */
export async function openWriter(uri: string, keep = 0): Promise<Writer> {
  const file = new File(uri);
  if (keep > 0 && file.size !== keep) throw new Error('Le fichier partiel a changé');
  // Only documents just created are written to, and not every provider knows how to truncate.
  const fresh = uri.startsWith('content://') ? FileMode.WriteOnly : FileMode.Truncate;
  const handle = await forUser(NOT_WRITTEN, async () =>
    file.open(keep > 0 ? FileMode.Append : fresh),
  );
  return {
    write: (data) =>
      forUser(NOT_WRITTEN, async () => {
        if (!(data instanceof EncodedBytes)) return handle.writeBytes(data);
        const end = (handle.size ?? 0) + data.length;
        // Decoded where it is written, and not by the app's own thread.
        await file.write(data.base64, { encoding: 'base64', append: true });
        if (handle.size !== end) {
          // Android empties a cache as it likes, and the library then begins a new file.
          file.delete();
          throw new Error('The beginning of the file is gone');
        }
        handle.offset = end;
      }),
    close: async () => handle.close(),
  };
}

/** A file, or a folder with all that it holds. */
export async function remove(uri: string): Promise<void> {
  const file = new File(uri);
  (file.exists ? file : new Directory(uri)).delete();
}

/** Never replaces what lies at `to`. */
export async function move(from: string, to: string): Promise<void> {
  await forUser(NOT_WRITTEN, () => new File(from).move(new File(to)));
}

/** Also takes documents that can only be read from start to end, such as those of a cloud. */
export async function copyToFile(from: string, to: string): Promise<void> {
  await forUser(NOT_COPIED, () => new File(from).copy(new File(to), { overwrite: true }));
}

/** The provider may choose another name, so that nothing is replaced. Gives the address. */
export async function createDocument(folder: string, name: string, type: string): Promise<string> {
  return new Directory(folder).createFile(name, type).uri;
}

/** Block by block: the library's own copy deletes an existing document before it writes to it. */
export async function copyToDocument(from: string, document: string): Promise<void> {
  const { size } = new File(from);
  const writer = await openWriter(document);
  try {
    let copied = 0;
    do {
      const block = await read(from, copied, COPY_BLOCK_BYTES);
      if (block.length === 0 && size > 0) throw new Error('Copie incomplète');
      await writer.write(block);
      copied += block.length;
    } while (copied < size);
  } finally {
    await writer.close();
  }
}
