// What the two disks, the phone's and the browser's, have in common.
import type { Binary } from '#/common/binary';

/** The reason of a write that a full disk refuses. It goes to the other end in these words. */
export const NO_SPACE_LEFT = 'Espace de stockage insuffisant sur l’appareil';

export type Bytes = Uint8Array<ArrayBuffer>;

export type DiskSpace = { freeBytes: number; totalBytes: number };

export type EntryFacts = { isDirectory: boolean; size: number; modifiedMs: number };

/** The address of what is known to be a folder ends with "/". Where Android would only tell after a
 * question for each entry, `isDirectory` is left open. */
export type Entry = { uri: string; isDirectory: boolean | null };

/** A file that is held open. Each call is awaited before the next. */
export type Writer = {
  write(data: Binary): Promise<void>;
  close(): Promise<void>;
};

/** A file that is held open and can be read at any offset. */
export type Reader = {
  size: number;
  read(offset: number, length: number): Promise<Bytes>;
  close(): Promise<void>;
};

/** `uri` can be read at any offset until it is removed. `size` and `type` are what the picker
 * claims, if anything. */
export type PickedDocument = {
  uri: string;
  name: string;
  size: number | undefined;
  type: string | undefined;
};
