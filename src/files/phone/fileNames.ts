// What a file's name says, and how a name that came from a peer is made safe to use.
const NAMELESS = 'fichier';
const PATH_SAFE_LENGTH = 120;

const MEDIA_EXTENSIONS = new Set([
  ...['jpg', 'jpeg', 'png', 'gif', 'bmp', 'webp', 'heic', 'heif'],
  ...['mp4', 'mov', 'avi', 'mkv', 'webm', 'm4v', '3gp'],
  ...['mp3', 'wav', 'flac', 'aac', 'ogg', 'm4a'],
]);

const MIME_TYPES = new Map([
  ['pdf', 'application/pdf'],
  ['zip', 'application/zip'],
  ['txt', 'text/plain'],
  ['csv', 'text/csv'],
  ['json', 'application/json'],
  ['doc', 'application/msword'],
  ['docx', 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'],
  ['xls', 'application/vnd.ms-excel'],
  ['xlsx', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'],
  ['ppt', 'application/vnd.ms-powerpoint'],
  ['pptx', 'application/vnd.openxmlformats-officedocument.presentationml.presentation'],
  ['apk', 'application/vnd.android.package-archive'],
]);

export const withoutFinalSlash = (uri: string): string => uri.replace(/\/$/, '');

export function decodedOrAsIs(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** The extension keeps its dot. A dot that begins the name begins no extension. */
export function splitName(name: string): { base: string; extension: string } {
  const dot = name.lastIndexOf('.');
  if (dot <= 0) return { base: name, extension: '' };
  return { base: name.slice(0, dot), extension: name.slice(dot) };
}

/** In small letters and without its dot; empty where there is none. */
export const extOf = (name: string): string => splitName(name).extension.slice(1).toLowerCase();

export const isMediaFile = (name: string): boolean => MEDIA_EXTENSIONS.has(extOf(name));

export function mimeFor(name: string): string {
  return MIME_TYPES.get(extOf(name)) ?? 'application/octet-stream';
}

/** Whether a name says what kind of file it is. Hardly a folder has such a name. */
export const namesItsKind = (name: string): boolean =>
  isMediaFile(name) || MIME_TYPES.has(extOf(name));

/** A name that stays inside the folder in which it is created. */
export function nomDeDocument(name: string): string {
  const plain = name.replace(/[/\\]+/g, '_');
  return ['', '.', '..'].includes(plain) ? NAMELESS : plain;
}

/** A name as a segment of a file's address. Android finds no extension in one with these four letters. */
export const segmentFor = (name: string): string =>
  encodeURIComponent(name).replace(
    /[!'*~]/g,
    (letter) => `%${letter.charCodeAt(0).toString(16).toUpperCase()}`,
  );

/** A piece of a name that can stand in an address as it is. */
export function nomSurPourChemin(text: string): string {
  return text.replace(/[^A-Za-z0-9._-]+/g, '_').slice(0, PATH_SAFE_LENGTH) || NAMELESS;
}
