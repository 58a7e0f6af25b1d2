// What the two disks, the phone's and the browser's, have in common.
export type Bytes = Uint8Array<ArrayBuffer>;

export type DiskSpace = { freeBytes: number; totalBytes: number };

export type EntryFacts = { isDirectory: boolean; size: number; modifiedMs: number };

/** A folder's address ends with "/". */
export type Entry = { uri: string; isDirectory: boolean };

/** A file that is held open. Each call is awaited before the next. */
export type Writer = {
  write(bytes: Uint8Array): Promise<void>;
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
