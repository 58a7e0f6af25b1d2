// Streams a file to disk under a writer's id, and copies to and from chosen folders. A build that has
// the native module leaves it to that; all others do it themselves, and there bytes stay bytes.
import { type Binary, base64Of } from '#/common/binary';
import { TaskChain } from '#/common/TaskChain';
import type { AppModules } from '#/platform/modules/appModules';
import { nativeModule } from '#/platform/modules/nativeModule';
import { copyToDocument, copyToFile, openWriter } from '#/platform/storage/disk';
import type { Writer } from '#/platform/storage/diskTypes';
import { deleteIfExists, fileInfo } from './storage';

type FileIo = {
  /** Creates the file, or empties it. */
  openWrite(id: string, path: string): Promise<void>;
  /** Goes on with a file whose length is `offset`. */
  openAppend(id: string, path: string, offset: number): Promise<void>;
  /** Gives the number of bytes written. */
  append(id: string, data: Binary): Promise<number>;
  closeWrite(id: string): Promise<void>;
  /** Closes the file and keeps it. Gives the number of bytes on disk. */
  suspendWrite(id: string, path: string): Promise<number>;
  /** Deletes the file, also when nothing is open under the id. */
  abortWrite(id: string, path: string): Promise<void>;
  /** The document exists already. */
  copyToUri(path: string, document: string): Promise<void>;
  copyFromUri(document: string, path: string): Promise<void>;
};

const writers = new Map<string, Writer>();
/** An abort does not wait for its turn at the caller's, yet must not overtake an open or a write. */
const turns = new TaskChain();

async function close(id: string): Promise<void> {
  const writer = writers.get(id);
  writers.delete(id);
  await writer?.close();
}

function open(id: string, path: string, offset = 0): Promise<void> {
  return turns.run(async () => {
    await close(id).catch(() => {});
    writers.set(id, await openWriter(path, offset));
  });
}

function writerOf(id: string): Writer {
  const writer = writers.get(id);
  if (!writer) throw new Error('Aucun fichier ouvert pour ce transfert');
  return writer;
}

const ownIo: FileIo = {
  openWrite: open,
  openAppend: open,
  append: (id, data) =>
    turns.run(async () => {
      await writerOf(id).write(data);
      return data.length;
    }),
  closeWrite: (id) =>
    turns.run(() => {
      writerOf(id);
      return close(id);
    }),
  suspendWrite: (id, path) =>
    turns.run(async () => {
      await close(id);
      return (await fileInfo(path)).size;
    }),
  abortWrite: (id, path) =>
    turns.run(async () => {
      await close(id).catch(() => {});
      await deleteIfExists(path);
    }),
  copyToUri: copyToDocument,
  copyFromUri: copyToFile,
};

function nativeIo(module: AppModules['ZqrFileIo']): FileIo {
  return {
    openWrite: async (id, path) => module.openWrite(id, path),
    openAppend: async (id, path, offset) => module.openAppend(id, path, offset),
    append: async (id, data) => module.appendBase64(id, base64Of(data)),
    closeWrite: async (id) => module.closeWrite(id),
    suspendWrite: async (id, path) => module.suspendWrite(id, path),
    abortWrite: async (id, path) => module.abortWrite(id, path),
    copyToUri: async (path, document) => module.copyToUri(path, document),
    copyFromUri: async (document, path) =>
      module.copyFromUri ? module.copyFromUri(document, path) : copyToFile(document, path),
  };
}

export function fileIo(): FileIo {
  const module = nativeModule('ZqrFileIo');
  return module ? nativeIo(module) : ownIo;
}
