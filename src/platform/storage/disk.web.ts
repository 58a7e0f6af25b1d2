// The browser's disk: the origin's private file system, under addresses of Android's form. It outlives
// a reload, and no file is ever held in memory whole.
import { bytesToBase64 } from '#/common/base64';
import { bytesOf } from '#/common/binary';
import { TaskChain } from '#/common/TaskChain';
import { offerPlay, standIn } from '../modules/standIns';
import { APP_HOME, childAddress, isDocument } from './browserAddresses';
import { download } from './browserDownload';
import { fileAt, folderAt, handleAt, pickedFiles, placeOf } from './browserFiles';
import {
  type Bytes,
  type DiskSpace,
  type Entry,
  type EntryFacts,
  NO_SPACE_LEFT,
  type Reader,
  type Writer,
} from './diskTypes';

declare global {
  interface FileSystemFileHandle {
    move(folder: FileSystemDirectoryHandle, name: string): Promise<void>;
  }
}

/** Each read is a trip to another process: blocks are fetched, the next while one is handed out. */
const READ_AHEAD_BYTES = 1024 * 1024;

type Block = { uri: string; start: number; end: number; bytes: Promise<ArrayBuffer> };

let readAhead: Block[] = [];
let lastSpace: DiskSpace = { freeBytes: 0, totalBytes: 0 };
const naming = new TaskChain();

export const documentFolder = (): string => `${APP_HOME}files/`;
export const cacheFolder = (): string => `${APP_HOME}cache/`;

/** A browser only tells after a wait: this is its answer to the question before. */
export function space(): DiskSpace {
  void navigator.storage?.estimate().then(
    ({ quota = 0, usage = 0 }) => {
      lastSpace = { freeBytes: Math.max(0, quota - usage), totalBytes: quota };
    },
    () => {},
  );
  return lastSpace;
}
space();

/** Each question to the browser's disk lets others have their turn. */
export async function rest(): Promise<void> {}

export async function facts(uri: string): Promise<EntryFacts | null> {
  const file = await fileAt(uri).catch(() => null);
  if (file) return { isDirectory: false, size: file.size, modifiedMs: file.lastModified };
  const folder = await folderAt(uri).catch(() => null);
  return folder && { isDirectory: true, size: 0, modifiedMs: 0 };
}

export async function isFolder(uri: string): Promise<boolean> {
  return (await facts(uri))?.isDirectory ?? false;
}

export async function makeFolder(uri: string): Promise<void> {
  await folderAt(uri, true);
}

export async function list(uri: string): Promise<Entry[]> {
  const entries: Entry[] = [];
  for await (const { name, kind } of (await folderAt(uri)).values()) {
    // The browser's own working copy of a file that is open for writing.
    if (name.endsWith('.crswap')) continue;
    const isDirectory = kind === 'directory';
    entries.push({ uri: childAddress(uri, name) + (isDirectory ? '/' : ''), isDirectory });
  }
  return entries;
}

export async function readAsText(uri: string): Promise<string> {
  return (await fileAt(uri)).text();
}

export async function readAsBase64(uri: string): Promise<string> {
  return bytesToBase64(new Uint8Array(await (await fileAt(uri)).arrayBuffer()));
}

function blockWith(uri: string, start: number, length: number): Block {
  const fetched = readAhead.find(
    (block) => block.uri === uri && block.start <= start && start + length <= block.end,
  );
  if (fetched) return fetched;
  const end = start + Math.max(length, READ_AHEAD_BYTES);
  const bytes = fileAt(uri).then((file) => file.slice(start, end).arrayBuffer());
  bytes.catch(() => {
    readAhead = [];
  });
  return { uri, start, end, bytes };
}

export async function read(uri: string, offset: number, length: number): Promise<Bytes> {
  const block = blockWith(uri, offset, length);
  readAhead = [block, blockWith(uri, block.end, length)];
  const from = offset - block.start;
  return new Uint8Array((await block.bytes).slice(from, from + length));
}

export async function openReader(uri: string): Promise<Reader | null> {
  const { size } = await fileAt(uri);
  return { size, read: (offset, length) => read(uri, offset, length), close: async () => {} };
}

async function openStream(uri: string, keep = 0): Promise<FileSystemWritableFileStream> {
  const handle = await handleAt(uri, keep === 0);
  if (keep > 0 && (await handle.getFile()).size !== keep) {
    throw new Error('Le fichier partiel a changé');
  }
  const stream = await handle.createWritable({ keepExistingData: keep > 0 });
  if (keep > 0) await stream.seek(keep);
  return stream;
}

/** A chosen folder is one that a person can look into. In a browser, only its downloads are. */
async function finish(stream: FileSystemWritableFileStream, uri: string): Promise<void> {
  await stream.close();
  readAhead = [];
  if (!isDocument(uri)) return;
  const file = await fileAt(uri);
  download(file, file.name);
}

/** A disk that was told to fail does so as a full one does: at a write. */
function noteWrite(uri: string): void {
  const store = standIn(isDocument(uri) ? 'ChosenFolders' : 'Disk');
  if (store.mood !== 'fails') return;
  try {
    store.use(`write ${uri}`);
  } catch (failure) {
    throw new Error(NO_SPACE_LEFT, { cause: failure });
  }
}

export async function openWriter(uri: string, keep = 0): Promise<Writer> {
  const stream = await openStream(uri, keep);
  return {
    async write(data) {
      noteWrite(uri);
      await stream.write(bytesOf(data));
    },
    close: () => finish(stream, uri),
  };
}

export async function remove(uri: string): Promise<void> {
  readAhead = [];
  if (pickedFiles.delete(uri)) return;
  const { folder, name } = await placeOf(uri);
  await folder.removeEntry(name, { recursive: true });
}

export async function move(from: string, to: string): Promise<void> {
  if (await facts(to)) throw new Error('Destination already exists');
  const { folder, name } = await placeOf(to);
  await (await handleAt(from)).move(folder, name);
  readAhead = [];
}

export async function copyToFile(from: string, to: string): Promise<void> {
  noteWrite(to);
  const file = await fileAt(from);
  const stream = await openStream(to);
  await stream.write(file);
  await finish(stream, to);
}

export const copyToDocument = copyToFile;

/** Numbers a name that is taken, as Android's providers do. */
export function createDocument(folder: string, name: string, _type: string): Promise<string> {
  return naming.run(async () => {
    let uri = childAddress(folder, name);
    for (let number = 1; await facts(uri); number += 1) {
      const numbered = name.replace(/(?<=.)(\.[^.]*)?$/, ` (${number})$1`);
      uri = childAddress(folder, numbered);
    }
    await handleAt(uri, true);
    return uri;
  });
}

/** The size of every file below a folder, by its readable address. */
async function filesBelow(uri: string): Promise<Record<string, number>> {
  const sizes: Record<string, number> = {};
  for (const entry of await list(uri)) {
    if (entry.isDirectory) Object.assign(sizes, await filesBelow(entry.uri));
    else sizes[decodeURIComponent(entry.uri)] = (await facts(entry.uri))?.size ?? 0;
  }
  return sizes;
}

offerPlay('files', () => filesBelow('file:///'));
offerPlay('file', fileAt);
offerPlay('putFile', async (uri: string, content: string | Blob) => {
  await makeFolder(uri.slice(0, uri.lastIndexOf('/')));
  const stream = await openStream(uri);
  await stream.write(content);
  await finish(stream, uri);
});
