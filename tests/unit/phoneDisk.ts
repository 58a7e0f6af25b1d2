// The phone's storage under every unit test: what lies on it, and what its owner and its providers
// will do. The libraries' own JavaScript runs on top of it (see nativeStorage.ts).
export const HOME = 'file:///data/user/0/app/';
export const DOCUMENTS = `${HOME}files/`;
export const CACHE = `${HOME}cache/`;

const PROVIDER = 'content://com.android.externalstorage.documents';
const SHARED_STORAGE = '/storage/emulated/0/';
const DOCUMENT_ADDRESS = /^content:\/\/[^/]+\/(?:tree\/([^/]+))?\/?(?:document\/([^/]+))?\/?$/;

export type StoredFile = { buffer: Uint8Array; size: number; modified: number };

export const isContent = (uri: string) => uri.startsWith('content://');
export const parentOf = (path: string) => path.slice(0, path.lastIndexOf('/'));
export const nameOf = (path: string) => path.slice(path.lastIndexOf('/') + 1);

const idOf = (path: string) => encodeURIComponent(`primary:${path.slice(SHARED_STORAGE.length)}`);

/** The address that the folder picker gives for a folder such as "Download". */
export const treeOf = (folder: string) => `${PROVIDER}/tree/${idOf(SHARED_STORAGE + folder)}`;

/** The address of a path such as "Download/a.txt" within a chosen folder. */
export const documentOf = (folder: string, path: string) =>
  `${treeOf(folder)}/document/${idOf(SHARED_STORAGE + path)}`;

/** The same address, of a provider that fetches its documents from far away. */
export const inCloud = (uri: string) => uri.replace(PROVIDER, 'content://org.example.cloud');

export function pathOf(uri: string): string {
  let path = uri.replace(/^file:\/\//, '');
  if (isContent(uri)) {
    const [, tree = '', id = tree] = DOCUMENT_ADDRESS.exec(uri) ?? [];
    path = SHARED_STORAGE + id.replace(/^primary%3A/, '');
  }
  const segments: string[] = [];
  for (const segment of decodeURIComponent(path).split('/')) {
    if (segment === '..') segments.pop();
    else if (segment && segment !== '.') segments.push(segment);
  }
  return `/${segments.join('/')}`;
}

/** The address of `path`, in the form of its folder's. */
export function addressIn(folder: string, path: string): string {
  if (!isContent(folder)) return `file://${path.split('/').map(encodeURIComponent).join('/')}`;
  return `${folder.replace(/\/$/, '').split('/document/')[0]}/document/${idOf(path)}`;
}

class PhoneDisk {
  readonly files = new Map<string, StoredFile>();
  readonly folders = new Set<string>();
  /** Paths outside the app's own that the user has opened to it. */
  readonly granted = new Set<string>();
  /** What the gallery took, in order. */
  gallery: { name: string; bytes: Uint8Array }[] = [];
  galleryRefuses = false;
  freeBytes = 16e9;
  /** Addresses handed to the share sheet. */
  shared: string[] = [];
  /** The folder, such as "Download", that the user will pick; null cancels. */
  folderToPick: string | null = null;
  /** The file that the user will pick; null cancels. `size` and `type` are what its provider claims. */
  fileToPick: {
    name: string;
    content: Uint8Array | string;
    size?: number | null;
    type?: string;
  } | null = null;
  /** Where the folder picker opened. */
  pickerOpenedAt: string | null = null;
  /** Documents whose provider streams them: they can only be read from start to end. */
  streamed: RegExp | null = null;
  /** The questions to other processes: those that held the app still, the most of them without a rest,
   * and what each one does to the clock. */
  questions = 0;
  longestHold = 0;
  onQuestion = () => {};
  #sinceRest = 0;
  /** The file picker stays open until then. */
  pickerCloses = Promise.resolve();
  /** Writes to a path that matches fail as on a full disk. */
  fullAt: RegExp | null = null;
  openHandles = 0;

  constructor() {
    this.makeFolders(pathOf(DOCUMENTS));
    this.makeFolders(pathOf(CACHE));
  }

  /** A phone as new. Nothing calls this by itself. */
  reset(): void {
    Object.assign(this, new PhoneDisk());
  }

  /** The app stands still for as many questions to another process. */
  ask(questions: number): void {
    this.questions += questions;
    this.#sinceRest += questions;
    this.longestHold = Math.max(this.longestHold, this.#sinceRest);
    for (let asked = 0; asked < questions; asked += 1) this.onQuestion();
  }

  /** JavaScript gives the turn to others. */
  rest(): void {
    this.#sinceRest = 0;
  }

  makeFolders(path: string): void {
    for (let folder = path; folder; folder = parentOf(folder)) this.folders.add(folder);
  }

  put(uri: string, content: Uint8Array | string, modified = Date.now()): void {
    const buffer = typeof content === 'string' ? new TextEncoder().encode(content) : content;
    this.makeFolders(parentOf(pathOf(uri)));
    const file = { buffer: new Uint8Array(buffer), size: buffer.length, modified };
    // Whoever has it open sees what becomes of it.
    this.files.set(pathOf(uri), Object.assign(this.files.get(pathOf(uri)) ?? file, file));
  }

  bytes(uri: string): Uint8Array | undefined {
    const file = this.files.get(pathOf(uri));
    return file?.buffer.slice(0, file.size);
  }

  text(uri: string): string | undefined {
    const bytes = this.bytes(uri);
    return bytes && new TextDecoder().decode(bytes);
  }

  /** The files below a folder, by their paths from there, sorted. */
  filesIn(uri: string): string[] {
    const folder = `${pathOf(uri)}/`;
    const paths = [...this.files.keys()].filter((path) => path.startsWith(folder));
    return paths.map((path) => path.slice(folder.length)).sort();
  }
}

export const phoneDisk = new PhoneDisk();
