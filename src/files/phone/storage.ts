// The phone's files as plain values. Some helpers reject with the platform's failure; those that say
// so give an empty result instead.
import * as disk from '#/platform/storage/disk';
import type { Bytes, Entry } from '#/platform/storage/diskTypes';
import { decodedOrAsIs, withoutFinalSlash } from './fileNames';

type LocalFileInfo = {
  exists: boolean;
  isDirectory: boolean;
  size: number;
  modificationTimeSec: number;
};

type DirectoryEntry = Entry & { name: string };

function folderAddress(ask: () => string): string {
  try {
    const uri = ask();
    return uri && `${withoutFinalSlash(uri)}/`;
  } catch {
    return '';
  }
}

/** Ends with "/"; empty when the platform does not tell. */
export const documentDirectory = (): string => folderAddress(disk.documentFolder);
const cacheDirectory = (): string => folderAddress(disk.cacheFolder);

/** Where files lie that are only on their way. */
export const scratchDirectory = (): string => cacheDirectory() || documentDirectory();

const SCRATCH_NAME = /^zqr_(stream_|dl_|pick_|gallery$)/;

export const diskSpace = disk.space;
export const ensureDirectory = disk.makeFolder;
export const readText = disk.readAsText;
export const readBase64 = disk.readAsBase64;
export const moveFile = disk.move;

export function nomDepuisUri(uri: string): string {
  return decodedOrAsIs(withoutFinalSlash(uri).split('/').at(-1) ?? '');
}

/** Never rejects: what cannot be read does not exist. */
export async function fileInfo(uri: string): Promise<LocalFileInfo> {
  const facts = await disk.facts(withoutFinalSlash(uri)).catch(() => null);
  return {
    exists: facts !== null,
    isDirectory: facts?.isDirectory ?? false,
    size: facts?.size ?? 0,
    modificationTimeSec: Math.floor((facts?.modifiedMs ?? 0) / 1000),
  };
}

/** False for a folder, and on any failure. */
export async function fileExists(uri: string): Promise<boolean> {
  const { exists, isDirectory } = await fileInfo(uri);
  return exists && !isDirectory;
}

export async function listDirectory(uri: string): Promise<DirectoryEntry[]> {
  return (await disk.list(uri)).map((entry) => ({ ...entry, name: nomDepuisUri(entry.uri) }));
}

/** Up to `length` bytes; none at or past the end, and none on any failure. */
export function readChunk(uri: string, offset: number, length: number): Promise<Bytes> {
  return disk.read(uri, offset, length).catch(() => new Uint8Array());
}

export async function writeBytes(uri: string, bytes: Bytes): Promise<void> {
  const writer = await disk.openWriter(uri);
  try {
    await writer.write(bytes);
  } finally {
    await writer.close();
  }
}

export function writeText(uri: string, text: string): Promise<void> {
  return writeBytes(uri, new TextEncoder().encode(text));
}

/** A folder goes with its content. */
export async function deleteIfExists(uri: string): Promise<void> {
  if ((await fileInfo(uri)).exists) await disk.remove(withoutFinalSlash(uri));
}

/** Clears away what is no longer needed; a failure to do so is nobody's concern. */
export function discard(uri: string): Promise<void> {
  return deleteIfExists(uri).catch(() => {});
}

/** For the app's start: what an earlier run was moving when it was ended, nothing can go on with. */
export async function sweepScratchFiles(): Promise<void> {
  for (const { name, uri } of await listDirectory(scratchDirectory()).catch(() => [])) {
    if (SCRATCH_NAME.test(name)) await discard(uri);
  }
}
