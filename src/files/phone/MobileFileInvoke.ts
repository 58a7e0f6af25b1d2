// The engine's file commands as a phone carries them out: one set for each file channel, whether the
// phone is the viewer or the host.
import { Epoch } from '#/common/Epoch';
import { type FileInvoke, invokerOf } from '../engine/fileCommands';
import { getExposedRoot, listExposed, openExposed } from './exposedFiles';
import { IncomingFiles } from './IncomingFiles';
import { discardPartial, findPartial } from './partialFiles';
import { discard, readChunk } from './storage';

export type MobileFileInvoke = {
  invoke: FileInvoke;
  /** Deletes the copy made for reading. Files that are being received can still be kept or saved. */
  dispose(): void;
};

/** On a host, `peerId` is the viewer that this set serves. */
export function createMobileFileInvoke(options: { peerId?: string } = {}): MobileFileInvoke {
  const peerId = options.peerId ?? null;
  const incoming = new IncomingFiles(peerId);
  const reading = new Epoch();
  let readCopy: { path: string; uri: string; size: number } | null = null;

  function dropReadCopy(): void {
    reading.end();
    if (readCopy) void discard(readCopy.uri);
    readCopy = null;
  }

  const invoke = invokerOf({
    get_home_directory: getExposedRoot,
    list_drives: () => listExposed('', {}),
    list_directory: ({ path, ...query }) => listExposed(path, query),

    async get_file_info({ path }) {
      dropReadCopy();
      const isCurrent = reading.watch();
      const { info, copyUri } = await openExposed(path);
      if (copyUri && isCurrent()) readCopy = { path, uri: copyUri, size: info.size };
      else if (copyUri) await discard(copyUri);
      return info;
    },

    async ft_read_chunk({ path, offset, len }) {
      const copy = readCopy?.path === path ? readCopy : null;
      const chunk = await readChunk(copy?.uri ?? path, offset, len);
      if (copy && copy === readCopy && offset + chunk.length >= copy.size) dropReadCopy();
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

  return { invoke, dispose: dropReadCopy };
}
