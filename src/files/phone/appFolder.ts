// The app's own folder: where a received file lands when nothing else takes it, and what viewers see
// while no other folder is shared. Nothing in it is ever replaced.
import { TaskChain } from '#/common/TaskChain';
import type { Bytes } from '#/platform/storage/diskTypes';
import { nomDeDocument, splitName } from './fileNames';
import {
  discard,
  documentDirectory,
  ensureDirectory,
  fileInfo,
  moveFile,
  writeBytes,
} from './storage';

export const SHARED_DIR_NAME = 'Velmarin Orv';
const NAMES_TRIED = 1000;

/** Several viewers can finish at once: a name is taken before the next one is looked for. */
const arrivals = new TaskChain();

export const appFolder = (): string => `${documentDirectory()}${SHARED_DIR_NAME}/`;

/** Gives the folder's address, even where it could not be created. */
export async function ensureSharedRoot(): Promise<string> {
  await ensureDirectory(appFolder()).catch(() => {});
  return appFolder();
}

async function uniqueAppUri(name: string): Promise<string> {
  const folder = await ensureSharedRoot();
  const { base, extension } = splitName(nomDeDocument(name));
  for (let number = 0; number < NAMES_TRIED; number += 1) {
    const numbered = number === 0 ? base : `${base} (${number})`;
    const uri = folder + encodeURIComponent(numbered + extension);
    if (!(await fileInfo(uri)).exists) return uri;
  }
  throw new Error('Trop de fichiers portent déjà ce nom');
}

function arrive(name: string, put: (uri: string) => Promise<void>): Promise<string> {
  return arrivals.run(async () => {
    const uri = await uniqueAppUri(name);
    await put(uri);
    return uri;
  });
}

/** Gives the file's new address, under the first free name. */
export function moveIntoAppFolder(from: string, name: string): Promise<string> {
  return arrive(name, (uri) => moveFile(from, uri));
}

export function writeIntoAppFolder(bytes: Bytes, name: string): Promise<string> {
  return arrive(name, async (uri) => {
    try {
      await writeBytes(uri, bytes);
    } catch (error) {
      await discard(uri);
      throw error;
    }
  });
}
