// Android's addresses in a browser: each one stands for a path in the origin's private file system.
import { standIn } from '../modules/standIns';

const PROVIDER = 'content://com.android.externalstorage.documents';
const VOLUME = 'primary:';
const SHARED_STORAGE = ['storage', 'emulated', '0'];
const TREE_OR_DOCUMENT = /^\/tree\/([^/]+)(?:\/document\/([^/]+))?\/?$/;

export const APP_HOME = 'file:///data/user/0/tresolva/';
export const PICTURES = `file:///${SHARED_STORAGE.join('/')}/Pictures/`;

export const isDocument = (uri: string) => uri.startsWith(PROVIDER);

export function treeAddress(folder: string): string {
  return `${PROVIDER}/tree/${encodeURIComponent(VOLUME + folder)}`;
}

/** Like Android, it lets no address reach out of its tree, and none once the grant is taken back. */
function documentPath(uri: string): string[] {
  const [, tree = '', document = tree] = TREE_OR_DOCUMENT.exec(uri.slice(PROVIDER.length)) ?? [];
  const [treeId, id] = [decodeURIComponent(tree), decodeURIComponent(document)];
  const isInTree = id.startsWith(VOLUME) && `${id}/`.startsWith(`${treeId}/`);
  if (!isInTree || ['absent', 'refuses'].includes(standIn('ChosenFolders').mood)) {
    throw new Error('Permission Denial');
  }
  return [...SHARED_STORAGE, ...id.slice(VOLUME.length).split('/')];
}

export function pathOf(uri: string): string[] {
  if (isDocument(uri)) return documentPath(uri);
  if (!uri.startsWith('file:///')) throw new Error(`Unknown address: ${uri}`);
  return decodeURIComponent(new URL(uri).pathname).split('/').filter(Boolean);
}

export function childAddress(folder: string, name: string): string {
  const path = [...pathOf(folder), name];
  if (!isDocument(folder)) return `file:///${path.map(encodeURIComponent).join('/')}`;
  const tree = folder.replace(/\/$/, '').split('/document/')[0];
  const id = VOLUME + path.slice(SHARED_STORAGE.length).join('/');
  return `${tree}/document/${encodeURIComponent(id)}`;
}
