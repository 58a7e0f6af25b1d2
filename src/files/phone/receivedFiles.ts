// Where a received file ends up: in the gallery, else in the receive folder, else in the app's own.
// Only the last one's failure is a failure of the save.
import { createDocument } from '#/platform/storage/disk';
import type { Bytes } from '#/platform/storage/diskTypes';
import { addToGallery } from '#/platform/storage/gallery';
import { moveIntoAppFolder, SHARED_DIR_NAME, writeIntoAppFolder } from './appFolder';
import { copyToFolder } from './documentCopies';
import {
  decodedOrAsIs,
  isMediaFile,
  mimeFor,
  nomDeDocument,
  segmentFor,
  splitName,
  withoutFinalSlash,
} from './fileNames';
import { getSafDir } from './receiveTargets';
import { isSafUri } from './safAddress';
import {
  discard,
  ensureDirectory,
  fileExists,
  moveFile,
  scratchDirectory,
  writeBytes,
} from './storage';

type SavedLocation = 'gallery' | 'downloads' | 'app';
type ExportedFile = { uri: string; location: SavedLocation };

type Put = (uri: string) => Promise<void>;
type Staging = { folder: string; file: string };

const IN_GALLERY: ExportedFile = { uri: 'gallery', location: 'gallery' };
let stagings = 0;

/** The gallery goes by the file's own name, so each save has a folder to itself. */
function stagingFor(name: string): Staging {
  stagings += 1;
  const folder = `${scratchDirectory()}zqr_gallery/${Date.now().toString(36)}_${stagings}/`;
  return { folder, file: folder + segmentFor(name.split(/[/\\]/).at(-1) || name) };
}

async function saveToGallery({ folder, file }: Staging, put: Put): Promise<boolean> {
  try {
    await ensureDirectory(folder);
    await put(file);
    await addToGallery(file);
    return true;
  } catch (error) {
    console.warn('[ReceivedFiles] not taken by the gallery', error);
    return false;
  }
}

/** Android puts the number of a second "report.html" behind its ending, where it knows another type for that
 * than ours. Then nothing would open the file. */
async function newDocument(folder: string, name: string): Promise<string> {
  const { base, extension } = splitName(name);
  for (let number = 0; ; number += 1) {
    const wanted = number === 0 ? name : `${base} (${number})${extension}`;
    const uri = withoutFinalSlash(await createDocument(folder, wanted, mimeFor(name)));
    const [given, isNumbered] = decodedOrAsIs(uri).split(/( \(\d+\))$/);
    if (!extension || !isNumbered || !given?.endsWith(extension)) return uri;
    await discard(uri);
  }
}

async function saveToReceiveFolder(name: string, put: Put): Promise<ExportedFile | null> {
  const folder = await getSafDir();
  if (!folder) return null;
  let uri: string | undefined;
  try {
    uri = await newDocument(folder, nomDeDocument(name));
    await put(uri);
    return { uri, location: 'downloads' };
  } catch {
    if (uri) await discard(uri);
    return null;
  }
}

export async function exportReceivedFile(bytes: Bytes, name: string): Promise<ExportedFile> {
  const write: Put = (uri) => writeBytes(uri, bytes);
  if (isMediaFile(name)) {
    const staging = stagingFor(name);
    const isTaken = await saveToGallery(staging, write);
    await discard(staging.folder);
    if (isTaken) return IN_GALLERY;
  }
  const saved = await saveToReceiveFolder(name, write);
  return saved ?? { uri: await writeIntoAppFolder(bytes, name), location: 'app' };
}

async function saveInAFolder(source: string, name: string): Promise<ExportedFile> {
  const saved = await saveToReceiveFolder(name, (uri) => copyToFolder(source, uri));
  return saved ?? { uri: await moveIntoAppFolder(source, name), location: 'app' };
}

/** After a save in the receive folder the file may still lie at `path`; the caller deletes it. */
export async function exportReceivedFileFromPath(
  path: string,
  name: string,
): Promise<ExportedFile> {
  if (!isMediaFile(name)) return saveInAFolder(path, name);
  const staging = stagingFor(name);
  try {
    if (await saveToGallery(staging, (uri) => moveFile(path, uri))) return IN_GALLERY;
    await moveFile(staging.file, path).catch(() => {});
    return await saveInAFolder((await fileExists(path)) ? path : staging.file, name);
  } finally {
    await discard(staging.folder);
  }
}

export function describeSavedLocation(path: string | null | undefined): SavedLocation | null {
  if (!path) return null;
  if (path === IN_GALLERY.uri) return 'gallery';
  if (isSafUri(path)) return 'downloads';
  return decodedOrAsIs(path).includes(`/${SHARED_DIR_NAME}/`) ? 'app' : null;
}
