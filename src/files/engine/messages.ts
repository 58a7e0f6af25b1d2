// The control messages of the "file" channel, one JSON text each. A file's bytes travel between its
// "begin" and its "end" as bare binary messages: a channel carries one transfer at a time.
import { asNumber, asObject, asText, parseJson } from '#/common/json';
import { plainName } from '#/common/plainName';
import { MKDIR_ERROR_CODES, type MkdirErrorCode } from './errors';
import { type DirectoryListing, type ListingQuery, readListing } from './listing';

export type BeginMessage = {
  t: 'begin';
  id: string;
  name: string;
  size: number;
  destDir?: string;
  offset?: number;
};

/** What only a host is asked. */
export type HostRequest =
  | ({ t: 'ls'; id: string; path: string } & ListingQuery)
  | { t: 'mkdir'; id: string; path: string; name: string }
  | { t: 'get'; id: string; path: string; offset?: number }
  | { t: 'rask'; id: string; name: string; size: number; destDir?: string };

export type FolderAnswer =
  | { t: 'lsok'; id: string; listing: DirectoryListing }
  | { t: 'lserr'; id: string; error: string }
  | { t: 'mkdirok'; id: string; path: string }
  | { t: 'mkdirerr'; id: string; error: string; code: MkdirErrorCode };

/** What is said about a transfer that runs. */
export type TransferMessage =
  | { t: 'rhas'; id: string; offset: number }
  | { t: 'rcvd'; id: string; bytes: number }
  | { t: 'done'; id: string; savedPath: string }
  | { t: 'err'; id: string; error: string }
  | { t: 'end' | 'cancel' | 'pause' | 'resume'; id: string };

export type FileMessage = BeginMessage | HostRequest | FolderAnswer | TransferMessage;

let counter = 0;

/** One counter serves every engine of the app, so two requests of one millisecond still differ. */
export function nextRequestId(): string {
  counter = (counter + 1) & 0xffff;
  return `ft_${Date.now().toString(36)}_${counter.toString(36)}`;
}

/** Where a resumed file goes on: an offset that doesn't lie inside the file means its start. */
export function offsetInside(size: number, offset = 0): number {
  return offset > 0 && offset < size ? Math.floor(offset) : 0;
}

export function readFileMessage(text: string): FileMessage | undefined {
  const fields = asObject(parseJson(text));
  const id = asText(fields?.id);
  if (!fields || id === undefined) return undefined;
  const { t } = fields;
  const path = asText(fields.path) ?? '';
  const name = plainName(asText(fields.name) ?? '');
  const error = asText(fields.error) ?? '';
  const offset = Math.max(0, Math.floor(asNumber(fields.offset) ?? 0));
  switch (t) {
    case 'ls': {
      const { sortKey } = fields;
      return {
        t,
        id,
        path,
        filter: asText(fields.filter),
        sortKey: sortKey === 'size' || sortKey === 'modified' ? sortKey : 'name',
        sortDir: fields.sortDir === 'desc' ? 'desc' : 'asc',
      };
    }
    case 'lsok': {
      const listing = readListing(fields.listing);
      return listing && { t, id, listing };
    }
    case 'mkdir':
      return { t, id, path, name };
    case 'mkdirok':
      return { t, id, path };
    case 'mkdirerr':
      return { t, id, error, code: MKDIR_ERROR_CODES.find((code) => code === fields.code) ?? 'io' };
    case 'get':
      return { t, id, path, offset };
    case 'begin':
    case 'rask': {
      // Without a size nobody could tell a whole file from a part of it.
      const size = asNumber(fields.size);
      if (size === undefined || size < 0) return undefined;
      const file = { id, name, size, destDir: asText(fields.destDir) };
      return t === 'begin' ? { t, ...file, offset } : { t, ...file };
    }
    case 'rhas':
      return { t, id, offset };
    case 'rcvd':
      return { t, id, bytes: asNumber(fields.bytes) ?? -1 };
    case 'done':
      return { t, id, savedPath: asText(fields.savedPath) ?? '' };
    case 'lserr':
    case 'err':
      return { t, id, error };
    case 'end':
    case 'cancel':
    case 'pause':
    case 'resume':
      return { t, id };
    default:
      return undefined;
  }
}
