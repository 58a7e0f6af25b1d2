// A host's paths as a person reads them, and as they are compared.
import { plainName } from '#/common/plainName';
import { SHARED_DIR_NAME } from '../phone/appFolder';
import { decodedOrAsIs, withoutFinalSlash } from '../phone/fileNames';

const LONG_NETWORK_PATH = '\\\\?\\UNC\\';
const LONG_PATH = '\\\\?\\';

/** Walks from the end: a pattern would start anew at each separator that a hostile host strings together. */
export function withoutFinalSeparators(path: string): string {
  let end = path.length;
  while (end > 0 && '\\/'.includes(path.charAt(end - 1))) end -= 1;
  return path.slice(0, end);
}

function withoutLongPrefix(path: string): string {
  if (path.startsWith(LONG_NETWORK_PATH)) return `\\\\${path.slice(LONG_NETWORK_PATH.length)}`;
  return path.startsWith(LONG_PATH) ? path.slice(LONG_PATH.length) : path;
}

/** The path within its storage volume of a folder or document that a phone shares. */
function safReadablePath(uri: string): string {
  const [, encoded = ''] = /\/document\/([^?]*)/.exec(uri) ?? /\/tree\/([^?]*)/.exec(uri) ?? [];
  try {
    const id = decodeURIComponent(encoded);
    return withoutFinalSeparators(id.slice(id.indexOf(':') + 1)) || uri;
  } catch {
    return uri;
  }
}

/** Where a phone keeps the app's own folder tells a viewer nothing. */
function appFolderPath(uri: string): string {
  const path = decodedOrAsIs(uri);
  const at = path.indexOf(`/${SHARED_DIR_NAME}/`);
  return at < 0 ? uri : withoutFinalSlash(path.slice(at + 1));
}

function readablePath(path: string): string {
  if (path.startsWith('file://')) return appFolderPath(path);
  return path.startsWith('content://') ? safReadablePath(path) : withoutLongPrefix(path);
}

export const displayPath = (path: string): string => plainName(readablePath(path));

function normalizePanelPath(path: string): string {
  return withoutFinalSeparators(withoutLongPrefix(path.trim().replaceAll('/', '\\'))).toLowerCase();
}

export function samePanelPath(a: string, b: string): boolean {
  return normalizePanelPath(a) === normalizePanelPath(b);
}
