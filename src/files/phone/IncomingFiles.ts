// The files that one channel is receiving. Each streams to a file of its own in the cache and is
// saved under its name only when it is whole.
import { type Binary, bytesOf } from '#/common/binary';
import { NO_SPACE_LEFT } from '#/platform/storage/diskTypes';
import { joinChunks } from '../engine/BatchWriter';
import { RESUME_GAVE_UP } from '../engine/errors';
import type { CommandArgs, KeptFile } from '../engine/fileCommands';
import { moveIntoAppFolder } from './appFolder';
import { fileIo } from './fileIo';
import { nomSurPourChemin } from './fileNames';
import { noteArrival } from './keptDocuments';
import { claimPartial, deleteStream, discardPartialsOf, keepPartial } from './partialFiles';
import { exportReceivedFile, exportReceivedFileFromPath } from './receivedFiles';
import { discard, diskSpace, fileInfo, scratchDirectory } from './storage';

/** The most that is gathered in memory, where no stream file could be opened. */
const MAX_RECV_BYTES = 100 * 1024 * 1024;

/** A stream's writer goes by the name of its file, which no two transfers share. */
type WriteRecord = {
  filename: string;
  streamPath?: string;
  chunks: Uint8Array[];
  received: number;
};

let streams = 0;

/** Each viewer's last whole upload. One whose "done" was lost with the line is sent again. */
const lastUploads = new Map<string, { key: string; saving: Promise<string> }>();

export class IncomingFiles {
  readonly #peerId: string | null;
  readonly #records = new Map<string, WriteRecord>();

  constructor(peerId: string | null) {
    this.#peerId = peerId;
  }

  async open(file: CommandArgs<'ft_open_write'>): Promise<string> {
    const { transferId, size = 0, resumePath, resumeOffset = 0 } = file;
    const filename = file.filename || 'fichier';
    const streamPath = resumePath
      ? await continueStream(resumePath, resumeOffset)
      : await this.#newStream(transferId);
    this.#records.set(transferId, { filename, streamPath, chunks: [], received: resumeOffset });
    // Asked last: a part that can't be gone on with has made room by now, and one that can goes with the
    // abort of a refused transfer. A browser may not know yet.
    const { freeBytes, totalBytes } = diskSpace();
    if (totalBytes > 0 && size - resumeOffset > freeBytes) throw new Error(NO_SPACE_LEFT);
    return filename;
  }

  async write(transferId: string, data: Binary): Promise<void> {
    const record = this.#records.get(transferId);
    if (!record) throw new Error('Transfert inconnu (écriture)');
    record.received += data.length;
    if (record.streamPath) return void (await fileIo().append(record.streamPath, data));
    record.chunks.push(bytesOf(data));
    if (record.received <= MAX_RECV_BYTES) return;
    this.#records.delete(transferId);
    throw new Error('Fichier trop volumineux (> 100 Mio)');
  }

  async close(transferId: string): Promise<string> {
    const record = this.#take(transferId, 'finalisation');
    if (this.#peerId === null) return save(record);
    const key = JSON.stringify([transferId, record.filename, record.received]);
    const last = lastUploads.get(this.#peerId);
    const saving = last?.key === key ? saveOnce(record, last.saving) : save(record);
    lastUploads.set(this.#peerId, { key, saving });
    const savedPath = await saving;
    noteArrival(savedPath);
    return savedPath;
  }

  async suspend(transferId: string, total: number): Promise<KeptFile> {
    const { filename, streamPath: path } = this.#take(transferId, 'interruption');
    if (!path) throw new Error('Aucun octet sur le disque — rien à reprendre.');
    try {
      const bytes = await fileIo().suspendWrite(path, path);
      if (bytes <= 0) throw new Error('Aucun octet reçu — rien à reprendre.');
      keepPartial(path, { peerId: this.#peerId, transferId, filename, total });
      return { path, bytes };
    } catch (error) {
      await deleteStream(path, path);
      throw error;
    }
  }

  async abort(transferId: string): Promise<void> {
    const path = this.#records.get(transferId)?.streamPath;
    this.#records.delete(transferId);
    if (path) await deleteStream(path, path);
  }

  #take(transferId: string, step: string): WriteRecord {
    const record = this.#records.get(transferId);
    if (!record) throw new Error(`Transfert inconnu (${step})`);
    this.#records.delete(transferId);
    return record;
  }

  /** Nothing where the file cannot be created. */
  async #newStream(transferId: string): Promise<string | undefined> {
    await discardPartialsOf(this.#peerId, transferId);
    // A viewer chooses its transfer's identifier, and may use it again while its former channel
    // still writes: only a number of our own keeps two streams apart.
    streams += 1;
    const owner = this.#peerId === null ? '' : `${nomSurPourChemin(this.#peerId).slice(0, 40)}_`;
    const path = `${scratchDirectory()}zqr_stream_${owner}${nomSurPourChemin(transferId)}_${streams}`;
    return fileIo()
      .openWrite(path, path)
      .then(
        () => path,
        () => undefined,
      );
  }
}

async function save({ filename, streamPath, chunks, received }: WriteRecord): Promise<string> {
  if (!streamPath) {
    return (await exportReceivedFile(joinChunks(chunks.splice(0), received), filename)).uri;
  }
  try {
    await fileIo().closeWrite(streamPath);
    // A name that the file system refuses, such as a very long one, needn't cost the file.
    return await exportReceivedFileFromPath(streamPath, filename).then(
      ({ uri }) => uri,
      () => moveIntoAppFolder(streamPath, nomSurPourChemin(filename)),
    );
  } finally {
    await discard(streamPath);
  }
}

async function saveOnce(record: WriteRecord, earlierSave: Promise<string>): Promise<string> {
  const savedPath = await earlierSave.catch(() => null);
  if (savedPath === null) return save(record);
  if (record.streamPath) await deleteStream(record.streamPath, record.streamPath);
  return savedPath;
}

async function continueStream(path: string, offset: number): Promise<string> {
  if (!claimPartial(path)) throw new Error(RESUME_GAVE_UP);
  try {
    // Android empties a cache as it likes, and a write past the end would fill the gap with zeros.
    if (offset > 0 && (await fileInfo(path)).size !== offset) throw new Error(RESUME_GAVE_UP);
    await (offset > 0 ? fileIo().openAppend(path, path, offset) : fileIo().openWrite(path, path));
    return path;
  } catch (error) {
    await deleteStream(path, path);
    throw error;
  }
}
