// The code that both people compare: it is made from the certificates that both ends really saw, so
// it differs when somebody sits in between.
import { sha256Hex } from '#/platform/device/digest';

type Digest = (text: string) => Promise<string>;

const DOMAIN_LABEL = 'tresolva-sc';
const TEN_TO_30 = BigInt(`1${'0'.repeat(30)}`);

/** The certificate's fingerprint that an SDP names, or null unless all its sections name the same:
 * a foreign line in a section that is not used must not speak for the one that is. */
export function extractFingerprint(sdp: string | null | undefined): string | null {
  const lines = (sdp ?? '').match(/^a=fingerprint:.*$/gim) ?? [];
  const found = new Set(
    lines.map((line) => {
      const digits = /^a=fingerprint:\S+[ \t]+([\da-f]{2}(?::[\da-f]{2})+)/i.exec(line)?.[1];
      return digits === undefined ? null : normalised(digits);
    }),
  );
  const [fingerprint] = found;
  return found.size === 1 && fingerprint ? fingerprint : null;
}

function normalised(fingerprint: string): string {
  return fingerprint.replaceAll(':', '').toUpperCase();
}

/** The same text whichever end's fingerprint comes first. */
function canonicalInput(a: string, b: string): string {
  return [DOMAIN_LABEL, ...[normalised(a), normalised(b)].sort()].join('|');
}

/** Six groups of five digits. */
export function digitsFromHexDigest(hex: string): string {
  const wholeBytes = /^(?:[\da-f]{2})*/i.exec(hex)?.[0] ?? '';
  const rest = BigInt(`0x0${wholeBytes}`) % TEN_TO_30;
  return (rest.toString().padStart(30, '0').match(/\d{5}/g) ?? []).join(' ');
}

async function computeSafetyCode(
  a: string,
  b: string,
  digest: Digest = sha256Hex,
): Promise<string> {
  return digitsFromHexDigest(await digest(canonicalInput(a, b)));
}

/** The safety code of a session, or null when either end's certificate is not beyond doubt. */
export async function safetyCodeFromSdps(
  a: string | null | undefined,
  b: string | null | undefined,
  digest: Digest = sha256Hex,
): Promise<string | null> {
  const first = extractFingerprint(a);
  const second = extractFingerprint(b);
  return first && second ? computeSafetyCode(first, second, digest) : null;
}
