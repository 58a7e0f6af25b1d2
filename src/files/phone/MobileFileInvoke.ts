// The engine's file commands as a phone carries them out: one set for each file channel, whether the
// phone is the viewer or the host.
import { Epoch } from '#/common/Epoch';
import type { Reader } from '#/platform/storage/diskTypes';
import { type FileInvoke, invokerOf } from '../engine/fileCommands';
import { getExposedRoot, listExposed, openExposed } from './exposedFiles';
import { IncomingFiles } from './IncomingFiles';
import { discardPartial, findPartial } from './partialFiles';
import { readChunk } from './storage';

export type MobileFileInvoke = {
  invoke: FileInvoke;
  /** Closes the document that is being read. Files that are being received can still be kept or saved. */
  dispose(): void;
};

/** On a host, `peerId` is the viewer that this set serves. */
export function createMobileFileInvoke(options: { peerId?: string } = {}): MobileFileInvoke {
  const peerId = options.peerId ?? null;
  const incoming = new IncomingFiles(peerId);
  const reading = new Epoch();
  let source: { path: string; reader: Reader } | null = null;

  function closeSource(): void {
    reading.end();
    void source?.reader.close();
    source = null;
  }

  const invoke = invokerOf({
    get_home_directory: getExposedRoot,
    list_drives: () => listExposed('', {}),
    list_directory: ({ path, ...query }) => listExposed(path, query),

    async get_file_info({ path }) {
      closeSource();
      const isCurrent = reading.watch();
      const { info, reader } = await openExposed(path);
      if (reader && isCurrent()) source = { path, reader };
      else await reader?.close();
      return info;
    },

    async ft_read_chunk({ path, offset, len }) {
      const reader = source?.path === path ? source.reader : null;
      if (!reader) return readChunk(path, offset, len);
      const chunk = await reader.read(offset, len).catch(() => new Uint8Array());
      if (reader === source?.reader && offset + chunk.length >= reader.size) closeSource();
      return chunk;
    },

    ft_open_write: (file) => incoming.open(file),
    ft_write_chunk: ({ transferId, data }) => incoming.write(transferId, data),
    ft_close_write: ({ transferId }) => incoming.close(transferId),
    ft_suspend_write: ({ transferId, total }) => incoming.suspend(transferId, total),
    ft_abort_write: ({ transferId }) => incoming.abort(transferId),
    ft_find_partial: (wanted) => findPartial({ ...wanted, peerId }),
    ft_discard_partial: ({ path }) => discardPartial(path),
  });

  return { invoke, dispose: closeSource };
}
