// A received file is copied into the folder that the user chose under its full name. Should Android end
// the app meanwhile, half of it would pass for the file there, so the next start removes it.
import { fileIo } from './fileIo';
import {
  discard,
  fileInfo,
  listDirectory,
  readChunk,
  readText,
  scratchDirectory,
  writeText,
} from './storage';

/** Beside the file that is copied lies a note that says where to. */
const NOTE = '.copying';
const COMPARED_BYTES = 4096;

export async function copyToFolder(source: string, document: string): Promise<void> {
  const note = source + NOTE;
  await writeText(note, document).catch(() => {});
  try {
    await fileIo().copyToUri(source, document);
  } finally {
    await discard(note);
  }
}

/** For the app's start, while the files that were copied are still there. */
export async function removeHalfCopies(): Promise<void> {
  for (const { uri } of await listDirectory(scratchDirectory()).catch(() => [])) {
    if (!uri.endsWith(NOTE)) continue;
    const document = await readText(uri).catch(() => '');
    const source = uri.slice(0, -NOTE.length);
    // A folder that can't be read any more must not keep this start, and all that follow, from tidying up.
    if (document && (await isHalfOf(source, document).catch(() => false))) await discard(document);
  }
}

/** The user may have put another file in its place since. */
async function isHalfOf(source: string, document: string): Promise<boolean> {
  const [whole, half] = [await fileInfo(source), await fileInfo(document)];
  if (!half.exists || half.size >= whole.size) return false;
  const from = Math.max(0, half.size - COMPARED_BYTES);
  const [expected, found] = [
    await readChunk(source, from, half.size - from),
    await readChunk(document, from, half.size - from),
  ];
  return expected.length === found.length && expected.every((byte, at) => byte === found[at]);
}
