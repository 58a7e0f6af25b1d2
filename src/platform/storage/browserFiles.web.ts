// Finds the file or the folder behind an address, in the origin's private file system or among the
// files that the user picked.
import { APP_HOME, pathOf } from './browserAddresses';

/** A picked file is read where it lies; nothing is copied. */
export const pickedFiles = new Map<string, File>();

async function walk(path: string[], create: boolean): Promise<FileSystemDirectoryHandle> {
  let folder = await navigator.storage.getDirectory();
  for (const name of path) folder = await folder.getDirectoryHandle(name, { create });
  return folder;
}

/** On a phone these two exist from the start. What an earlier page left in the cache is of no use. */
async function prepareAppFolders(): Promise<void> {
  const home = await walk(pathOf(APP_HOME), true);
  await home.removeEntry('cache', { recursive: true }).catch(() => undefined);
  for (const name of ['files', 'cache']) await home.getDirectoryHandle(name, { create: true });
}

let appFolders: Promise<void> | undefined;

async function folderOnPath(path: string[], create = false): Promise<FileSystemDirectoryHandle> {
  appFolders ??= prepareAppFolders();
  await appFolders;
  return walk(path, create);
}

export async function folderAt(uri: string, create = false): Promise<FileSystemDirectoryHandle> {
  return folderOnPath(pathOf(uri), create);
}

export async function placeOf(
  uri: string,
): Promise<{ folder: FileSystemDirectoryHandle; name: string }> {
  const path = pathOf(uri);
  return { folder: await folderOnPath(path.slice(0, -1)), name: path.at(-1) ?? '' };
}

export async function handleAt(uri: string, create = false): Promise<FileSystemFileHandle> {
  const { folder, name } = await placeOf(uri);
  return folder.getFileHandle(name, { create });
}

/** The file as it is now; its bytes stay on the disk until they are read. */
export async function fileAt(uri: string): Promise<File> {
  return pickedFiles.get(uri) ?? (await handleAt(uri)).getFile();
}
