// The code that the person at the computer compares with the viewer's: both make it from the
// certificates that they really saw. Written anew here, so that the app's own way is checked.
import { createHash } from 'node:crypto';

const LABEL = 'tresolva-sc';

const fingerprint = (sdp = '') =>
  /^a=fingerprint:\S+\s+([\dA-F:]+)/im.exec(sdp)?.[1]?.replaceAll(':', '').toUpperCase();

export function safetyCode(local?: string, remote?: string): string | null {
  const [first, second] = [fingerprint(local), fingerprint(remote)].sort();
  if (!first || !second) return null;
  const digest = createHash('sha256').update(`${LABEL}|${first}|${second}`).digest('hex');
  const digits = String(BigInt(`0x${digest}`) % 10n ** 30n).padStart(30, '0');
  return digits.match(/.{5}/g)?.join(' ') ?? null;
}
