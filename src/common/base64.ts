// Bytes as text, for what takes nothing else.

/** More at once would overflow the stack. */
const CHUNK = 0x8000;

export function bytesToBase64(bytes: Uint8Array): string {
  let characters = '';
  for (let at = 0; at < bytes.length; at += CHUNK) {
    // Spread, each byte would be a step of Android's engine.
    characters += Reflect.apply(String.fromCharCode, null, bytes.subarray(at, at + CHUNK));
  }
  return btoa(characters);
}

/** Throws on a text that is not Base64. */
export function base64ToBytes(base64: string): Uint8Array<ArrayBuffer> {
  // Android's engine doesn't have it.
  if (typeof Uint8Array.fromBase64 === 'function') return Uint8Array.fromBase64(base64);
  const characters = atob(base64);
  const { length } = characters;
  const bytes = new Uint8Array(length);
  for (let at = 0; at < length; at += 1) bytes[at] = characters.charCodeAt(at);
  return bytes;
}
