// Reads the claims of a bearer token. Verifying it is the service's business.
import { asList, asNumber, asObject, asText, type JsonObject, parseJson } from '#/common/json';

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_';

function decodeBase64Url(text: string): string | null {
  let decoded = '';
  let bits = 0;
  let held = 0;
  for (const character of text.replace(/=+$/, '')) {
    const value = ALPHABET.indexOf(character);
    if (value < 0) return null;
    held = ((held << 6) | value) & 0xffff;
    bits += 6;
    if (bits >= 8) {
      bits -= 8;
      decoded += String.fromCharCode((held >> bits) & 0xff);
    }
  }
  return decoded;
}

/** The token's payload, or null for anything that isn't a token with an object or a list inside. */
export function jwtPayload(token: string): JsonObject | unknown[] | null {
  const part = token.split('.')[1];
  const payload = parseJson((part && decodeBase64Url(part)) ?? '');
  return asObject(payload) ?? asList(payload) ?? null;
}

/** Whose token it is. */
export function jwtSub(token: string): string | null {
  return asText(asObject(jwtPayload(token))?.sub) || null;
}

/** The token's expiry in seconds since the epoch. */
export function jwtExpSeconds(token: string): number | null {
  return asNumber(asObject(jwtPayload(token))?.exp) ?? null;
}

/** How many seconds the token is still good for, as far as it says and the phone's clock is right. */
export function secondsLeft(token: string): number | null {
  const expiry = jwtExpSeconds(token);
  return expiry === null ? null : expiry - Math.floor(Date.now() / 1000);
}
