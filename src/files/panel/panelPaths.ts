// A host's paths as a person reads them, and as they are compared.
const LONG_NETWORK_PATH = '\\\\?\\UNC\\';
const LONG_PATH = '\\\\?\\';

function withoutLongPrefix(path: string): string {
  if (path.startsWith(LONG_NETWORK_PATH)) return `\\\\${path.slice(LONG_NETWORK_PATH.length)}`;
  return path.startsWith(LONG_PATH) ? path.slice(LONG_PATH.length) : path;
}

/** The path within its storage volume of a folder or document that a phone shares. */
function safReadablePath(uri: string): string {
  const [, encoded = ''] = /\/document\/([^?]*)/.exec(uri) ?? /\/tree\/([^?]*)/.exec(uri) ?? [];
  try {
    const id = decodeURIComponent(encoded);
    return id.slice(id.indexOf(':') + 1).replace(/\/+$/, '') || uri;
  } catch {
    return uri;
  }
}

export function displayPath(path: string): string {
  return path.startsWith('content://') ? safReadablePath(path) : withoutLongPrefix(path);
}

function normalizePanelPath(path: string): string {
  return withoutLongPrefix(path.trim().replaceAll('/', '\\')).replace(/\\+$/, '').toLowerCase();
}

export function samePanelPath(a: string, b: string): boolean {
  return normalizePanelPath(a) === normalizePanelPath(b);
}
