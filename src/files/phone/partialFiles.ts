// The parts of received files that are kept for a resume. One register serves the whole app, since a
// part outlives the channel that brought it; only what stands in it may be continued or deleted.
import type { KeptFile } from '../engine/fileCommands';
import { fileIo } from './fileIo';
import { discard, fileInfo } from './storage';

type PartialEntry = {
  /** The viewer that sent it; null for this phone's own download. */
  peerId: string | null;
  transferId: string;
  filename: string;
  total: number;
};

const registry = new Map<string, PartialEntry>();

function pathsWhere(matches: (entry: PartialEntry) => boolean): string[] {
  return [...registry].filter(([, entry]) => matches(entry)).map(([path]) => path);
}

/** Closes the writer, if one is open under that name, and deletes its file. Never fails. */
export function deleteStream(writer: string, path: string): Promise<void> {
  return fileIo()
    .abortWrite(writer, path)
    .catch(() => discard(path));
}

export function keepPartial(path: string, entry: PartialEntry): void {
  registry.set(path, entry);
}

/** Takes a part out of the register to go on with it; false when it isn't there. */
export function claimPartial(path: string): boolean {
  return registry.delete(path);
}

export async function findPartial(wanted: PartialEntry): Promise<KeptFile | null> {
  const [path, another] = pathsWhere(
    ({ peerId, transferId, filename, total }) =>
      peerId === wanted.peerId &&
      transferId === wanted.transferId &&
      filename === wanted.filename &&
      total === wanted.total,
  );
  if (another) throw new Error('Reprise refusée : plusieurs fichiers partiels correspondent.');
  if (!path) return null;
  const { exists, size } = await fileInfo(path);
  if (!exists) registry.delete(path);
  return size > 0 && size < wanted.total ? { path, bytes: size } : null;
}

export async function discardPartial(path: string): Promise<void> {
  if (!registry.delete(path)) throw new Error('Fichier partiel inconnu — suppression refusée.');
  await deleteStream(`discard_${path}`, path);
}

/** Deletes all that is kept for a peer, or for one transfer of it. */
export async function discardPartialsOf(peerId: string | null, transferId?: string): Promise<void> {
  const paths = pathsWhere(
    (entry) => entry.peerId === peerId && entry.transferId === (transferId ?? entry.transferId),
  );
  await Promise.all(paths.map(discardPartial));
}
