// The native halves of the file system, the document picker, the gallery and the share sheet, on top
// of `phoneDisk`. They refuse what Android's refuse.
import { bytesToBase64 } from '../../src/common/base64';
import { messageOf } from '../../src/files/engine/errors';
import {
  addressIn,
  CACHE,
  DOCUMENTS,
  phoneDisk as disk,
  HOME,
  inCloud,
  isContent,
  nameOf,
  parentOf,
  pathOf,
  type StoredFile,
  treeOf,
} from './phoneDisk';

const NOT_IN_A_JAVA_URI = /[ "<>[\\\]^`{|}]|%(?![0-9a-f]{2})/i;
const isBelow = (path: string, folder: string) => `${path}/`.startsWith(`${folder}/`);
const exists = (path: string) => disk.files.has(path) || disk.folders.has(path);

function refuse(reason: string): never {
  throw new Error(reason);
}

/** Makes the failures of these calls begin with what was called, as the library's own do. */
function telling<Half extends object>(half: Half, name: string, ...calls: (keyof Half & string)[]) {
  for (const call of calls) {
    const work = half[call];
    if (typeof work !== 'function') throw new Error(`${name} has no "${call}"`);
    const tell = (failure: unknown) =>
      refuse(
        `Call to function '${name}.${call}' has been rejected.\n→ Caused by: ${messageOf(failure)}`,
      );
    const told = function (this: unknown, ...args: unknown[]) {
      try {
        const answer = work.apply(this, args);
        return answer instanceof Promise ? answer.catch(tell) : answer;
      } catch (failure) {
        return tell(failure);
      }
    };
    Object.defineProperty(half, call, { value: told });
  }
  return half;
}

function createFile(path: string): StoredFile {
  if (!disk.folders.has(parentOf(path))) refuse('ENOENT (No such file or directory)');
  if (disk.folders.has(path)) refuse('EISDIR (Is a directory)');
  if (new TextEncoder().encode(nameOf(path)).length > 255) refuse('ENAMETOOLONG');
  const file = { buffer: new Uint8Array(), size: 0, modified: Date.now() };
  disk.files.set(path, file);
  return file;
}

function writeAt(path: string, file: StoredFile, offset: number, bytes: Uint8Array): void {
  if (disk.fullAt?.test(path)) refuse('write failed: ENOSPC (No space left on device)');
  const end = offset + bytes.length;
  if (end > file.buffer.length) {
    const grown = new Uint8Array(Math.max(end, file.buffer.length * 2));
    grown.set(file.buffer);
    file.buffer = grown;
  }
  file.buffer.set(bytes, offset);
  file.size = Math.max(file.size, end);
}

function openHandle(path: string, file: StoredFile, mode: string) {
  let isOpen = true;
  disk.openHandles += 1;
  if (mode === 'wt') file.size = 0;
  const isStream = disk.streamed?.test(path) === true && !isBelow(path, pathOf(HOME));
  let position = mode === 'wa' ? file.size : 0;
  const handle = {
    get size() {
      return isStream ? 0 : file.size;
    },
    get offset() {
      return position;
    },
    set offset(offset: number) {
      if (isStream || !isOpen) refuse('Position failed: ESPIPE (Illegal seek)');
      position = offset;
    },
    async readBytes(length: number) {
      await Promise.resolve();
      if (!isOpen || !mode.includes('r')) refuse('Unable to read from a file handle');
      const bytes = file.buffer.slice(this.offset, Math.min(file.size, this.offset + length));
      this.offset += bytes.length;
      return bytes;
    },
    async writeBytes(bytes: Uint8Array) {
      await Promise.resolve();
      if (!isOpen || !mode.includes('w')) refuse('Unable to write to a file handle');
      if (disk.fullAt?.test(path)) {
        refuse("Unable to write to a file handle: 'No space left on device'");
      }
      writeAt(path, file, this.offset, bytes);
      this.offset += bytes.length;
    },
    close() {
      if (isOpen) disk.openHandles -= 1;
      isOpen = false;
    },
  };
  return telling(handle, 'FileSystemFileHandle', 'readBytes', 'writeBytes');
}

class NativePath {
  address: string;

  constructor(uri: string) {
    this.address = uri;
  }

  validatePath(): void {}

  get isAllowed(): boolean {
    if (!isContent(this.address) && NOT_IN_A_JAVA_URI.test(this.address)) {
      refuse(`Illegal character in path: ${this.address}`);
    }
    const allowed = isContent(this.address) ? [...disk.granted] : [pathOf(HOME)];
    return allowed.some((folder) => isBelow(pathOf(this.address), folder));
  }

  #isKnown = false;

  /** What a look at a document costs. The library asks for the right to it, and looks up its provider
   * anew each time. */
  protected ask(questions: number): void {
    if (!isContent(this.address)) return;
    disk.ask(questions + (this.#isKnown ? 0 : 1));
    this.#isKnown = true;
  }

  get path(): string {
    return this.isAllowed ? pathOf(this.address) : refuse('Missing permission');
  }

  delete(): void {
    const { path } = this;
    if (!exists(path)) refuse(`Unable to delete: uri '${this.address}' does not exist`);
    for (const entries of [disk.files, disk.folders]) {
      for (const entry of [...entries.keys()]) if (isBelow(entry, path)) entries.delete(entry);
    }
  }
}

class FileSystemFile extends NativePath {
  get uri() {
    return this.address.replace(/\/$/, '');
  }
  get exists() {
    this.ask(3);
    return this.isAllowed && disk.files.has(this.path);
  }
  get size() {
    this.ask(4);
    return this.isAllowed ? (disk.files.get(this.path)?.size ?? 0) : 0;
  }
  get lastModified() {
    this.ask(7);
    return this.isAllowed ? (disk.files.get(this.path)?.modified ?? 0) : 0;
  }

  stored(): StoredFile {
    return disk.files.get(this.path) ?? refuse('ENOENT (No such file or directory)');
  }

  async bytes() {
    return this.stored().buffer.slice(0, this.size);
  }
  async text() {
    return new TextDecoder().decode(await this.bytes());
  }
  async base64() {
    return bytesToBase64(await this.bytes());
  }

  open(mode = isContent(this.address) ? 'r' : 'rw') {
    if (isContent(this.address) && mode === 'rw') refuse('READ_WRITE is not supported here');
    // A document that lies elsewhere is fetched before the call returns.
    if (this.address === inCloud(this.address) && isContent(this.address)) disk.ask(10_000);
    const creates = !this.exists && mode !== 'r' && !isContent(this.address);
    return openHandle(this.path, creates ? createFile(this.path) : this.stored(), mode);
  }

  async write(text: string, { encoding = 'utf8', append = false } = {}) {
    await Promise.resolve();
    const file = exists(this.path) ? this.stored() : createFile(this.path);
    if (!append) file.size = 0;
    const bytes = encoding === 'base64' ? decoded(text) : new TextEncoder().encode(text);
    writeAt(this.path, file, file.size, bytes);
  }

  /** A document that is overwritten is deleted first, and so can no longer be written to. */
  #clear(target: NativePath, overwrite = false): StoredFile {
    if (exists(target.path) && !overwrite) refuse('Destination already exists');
    if (exists(target.path)) target.delete();
    return isContent(target.address) ? refuse('Missing file') : createFile(target.path);
  }

  async copy(target: NativePath, options?: { overwrite?: boolean }) {
    const bytes = await this.bytes();
    writeAt(target.path, this.#clear(target, options?.overwrite), 0, bytes);
  }

  async move(target: NativePath, options?: { overwrite?: boolean }) {
    await Promise.resolve();
    const file = this.stored();
    this.#clear(target, options?.overwrite);
    disk.files.delete(this.path);
    disk.files.set(target.path, file);
    this.address = target.address;
  }
}

telling(FileSystemFile.prototype, 'FileSystemFile', 'open', 'write', 'copy', 'move');

/** Nothing may follow the end mark, so two texts that were joined are refused. */
function decoded(base64: string): Uint8Array {
  if (/=[^=]/.test(base64)) refuse('java.lang.IllegalArgumentException: bad base-64');
  return Buffer.from(base64, 'base64');
}

const entriesOf = (folder: string) =>
  [...disk.files.keys(), ...disk.folders].filter((path) => parentOf(path) === folder);

class FileSystemDirectory extends NativePath {
  get uri() {
    return this.address.replace(/\/?$/, '/');
  }
  get exists() {
    this.ask(3);
    return this.isAllowed && disk.folders.has(this.path);
  }

  create({ intermediates = false, idempotent = false } = {}): void {
    if (isContent(this.address)) refuse('Directory.create does not work with content:// uris');
    if (this.exists && idempotent) return;
    if (exists(this.path)) refuse('Unable to create: it already exists');
    if (!intermediates && !disk.folders.has(parentOf(this.path))) refuse('Unable to create');
    disk.makeFolders(this.path);
  }

  createFile(name: string, type: string): FileSystemFile {
    if (/^\.{0,2}$|[/\\]/.test(name)) refuse('child name must be a single path segment');
    if (!this.exists) refuse('file could not be created');
    let path = `${this.path}/${name}`;
    // Android keeps an ending only where it is that of the type.
    const ending =
      type === 'application/octet-stream' && /\.(html|xml|rtf)$/.test(name) ? /$/ : /(\.[^.]+)?$/;
    for (let number = 1; isContent(this.address) && exists(path); number += 1) {
      path = `${this.path}/${name.replace(ending, (kept) => ` (${number})${kept}`)}`;
    }
    if (!exists(path)) createFile(path);
    return new FileSystemFile(addressIn(this.address, path));
  }

  listAsRecords() {
    if (!this.exists) return [];
    this.ask(7);
    return entriesOf(this.path).map((path) => {
      this.ask(2);
      const isDirectory = disk.folders.has(path);
      return { isDirectory, uri: addressIn(this.address, path) + (isDirectory ? '/' : '') };
    });
  }
}

const FileSystem = {
  FileSystemFile,
  FileSystemDirectory,
  documentDirectory: DOCUMENTS,
  cacheDirectory: CACHE,
  totalDiskSpace: 64e9,
  get availableDiskSpace() {
    return disk.freeBytes;
  },
};

/** The library's older half. What it does takes no time of the app's own thread. */
const ExponentFileSystem = {
  async readSAFDirectoryAsync(uri: string) {
    await elsewhere();
    const folder = new NativePath(uri);
    if (!uri.startsWith('content://com.android.externalstorage')) refuse('Not a storage folder');
    if (!folder.isAllowed || !disk.folders.has(folder.path)) refuse(`Could not read '${uri}'`);
    return entriesOf(folder.path).map((path) => addressIn(uri, path));
  },
  async requestDirectoryPermissionsAsync(initialUri: string | null) {
    disk.pickerOpenedAt = initialUri;
    if (disk.folderToPick === null) return { granted: false };
    const tree = treeOf(disk.folderToPick);
    disk.makeFolders(pathOf(tree));
    disk.granted.add(pathOf(tree));
    return { granted: true, directoryUri: tree };
  },
  async getFreeDiskStorageAsync() {
    await elsewhere();
    return disk.freeBytes;
  },
};

async function elsewhere(): Promise<void> {
  disk.rest();
  await Promise.resolve();
}

let openPicker: unknown = null;

const ExpoDocumentPicker = {
  async getDocumentAsync() {
    if (openPicker && openPicker === disk.pickerCloses) {
      throw new Error('Different document picking in progress.');
    }
    openPicker = disk.pickerCloses;
    await disk.pickerCloses;
    openPicker = null;
    if (!disk.fileToPick) return { canceled: true, assets: null };
    const { name, content, size, type } = disk.fileToPick;
    const uri = treeOf(`Picked/${name}`).replace('/tree/', '/document/');
    disk.put(uri, content);
    disk.granted.add(pathOf(uri));
    const claimed = size === undefined ? disk.bytes(uri)?.length : size;
    return { canceled: false, assets: [{ uri, name, size: claimed, mimeType: type }] };
  },
};

class Asset {
  readonly id = 'content://media/external/images/media/1';

  static async create(uri: string) {
    await Promise.resolve();
    // Android finds no extension in other addresses, and takes the file for none of the gallery's.
    if (!/^[\w.()%-]+$/.test(nameOf(uri))) refuse('MIME type application/octet-stream');
    if (disk.galleryRefuses) refuse('Missing WRITE_EXTERNAL_STORAGE permission');
    const bytes = disk.bytes(uri) ?? refuse('ENOENT');
    // What was copied until the disk was full stays there.
    disk.gallery.push({ name: nameOf(pathOf(uri)), bytes: bytes.slice(0, disk.freeBytes) });
    if (bytes.length > disk.freeBytes) refuse('ENOSPC');
    return new Asset();
  }
}

async function galleryPermission(writeOnly: boolean) {
  if (!writeOnly) refuse('The permission is not declared in AndroidManifest');
  return { granted: !disk.galleryRefuses, status: disk.galleryRefuses ? 'denied' : 'granted' };
}

const ExpoMediaLibraryNext = {
  Asset,
  Album: class {},
  Query: class {},
  getPermissionsAsync: galleryPermission,
  requestPermissionsAsync: galleryPermission,
};

const ExpoSharing = {
  async shareAsync(uri: string) {
    if (!uri.startsWith('file://')) refuse('Only local file URLs are supported');
    if (!isBelow(pathOf(uri), pathOf(HOME))) refuse('Not allowed to read file under given URL');
    disk.shared.push(uri);
  },
};

/** By the names under which the libraries ask for them. */
export const nativeStorage = {
  FileSystem,
  ExponentFileSystem,
  ExpoDocumentPicker,
  ExpoMediaLibraryNext,
  ExpoSharing,
};
