// Reads the addresses of a folder that the user chose: "…/tree/<id>" for the folder itself, followed
// by "/document/<id>" for whatever lies below it.
import { decodedOrAsIs, withoutFinalSlash } from './fileNames';

const TREE = '/tree/';
const DOCUMENT = '/document/';
/** One segment, with nothing in it that a reader of addresses would drop or split at. */
const ONE_DOCUMENT = /^\/document\/([\w.~!$&'()*+,;=:@%-]+)$/;
const STORAGE_PROVIDER = 'content://com.android.externalstorage.documents/';
const PATH_ID = /^(primary:|home:|raw:|[0-9A-F]{4}-[0-9A-F]{4}:|\/)/;

function after(text: string, mark: string): string | undefined {
  const at = text.indexOf(mark);
  return at < 0 ? undefined : text.slice(at + mark.length);
}

function decoded(text: string | undefined): string | undefined {
  try {
    return text && decodeURIComponent(text);
  } catch {
    return undefined;
  }
}

export const isSafUri = (path: string): boolean => path.startsWith('content://');

/**
 * The path comes from a peer, who can write any document id behind the tree's address. Where ids are
 * paths, the id itself must lie in the tree; other ids mean something only to their provider.
 */
export function isUnderSafRoot(path: string, root: string): boolean {
  const address = withoutFinalSlash(path);
  if (address === root) return true;
  if (!address.startsWith(root)) return false;
  const id = decoded(ONE_DOCUMENT.exec(address.slice(root.length))?.[1]);
  const treeId = decoded(after(root, TREE));
  if (!id || !treeId || id.split(/[/:]/).includes('..')) return false;
  if (!root.startsWith(STORAGE_PROVIDER) && !PATH_ID.test(treeId)) return true;
  return id === treeId || id.startsWith(/[/:]$/.test(treeId) ? treeId : `${treeId}/`);
}

export function safDisplayName(uri: string): string {
  const id = decodedOrAsIs(after(uri, DOCUMENT) ?? after(uri, TREE) ?? uri);
  return (after(id, ':') ?? id).split('/').at(-1) || id;
}

/** Null for the root, and where the id does not tell. */
export function safParent(uri: string, root: string): string | null {
  const id = decoded(after(uri, DOCUMENT));
  const [tree = ''] = uri.split(DOCUMENT);
  const treeId = decoded(after(tree, TREE));
  if (uri === root || !id?.includes('/') || !treeId) return null;
  const parentId = id.slice(0, id.lastIndexOf('/'));
  if (parentId === treeId) return tree;
  const parent = tree + DOCUMENT + encodeURIComponent(parentId);
  return isUnderSafRoot(parent, root) ? parent : null;
}

/** A chosen folder as its owner knows it, such as "Download/Received". */
export function describeSafDir(uri: string | null | undefined): string | null {
  if (!uri) return null;
  return decoded(uri)?.split(TREE).at(-1)?.split(':').at(-1) || uri;
}
