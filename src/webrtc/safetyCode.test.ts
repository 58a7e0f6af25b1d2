/*
 * Runs made-up SDPs through fingerprint extraction up to the finished code, and hex digests
 * straight through the digit conversion. Node's SHA-256 is handed in as the digest, in place of
 * the default from the device.
 */
import { createHash } from 'node:crypto';
import { digitsFromHexDigest, extractFingerprint, safetyCodeFromSdps } from './safetyCode';

const sha256 = async (text: string) => createHash('sha256').update(text).digest('hex');
/**
 * Each value gets a media section of its own. The empty last entry ends the text with a line
 * break, so a test can append a further line.
 */
const sdp = (...fingerprints: string[]) =>
  ['v=0', ...fingerprints.flatMap((value) => ['m=x', `a=fingerprint:sha-256 ${value}`]), ''].join(
    '\r\n',
  );

const VIEWER = 'AB:CD:01:23';
const HOST = '0A:0B:0C:0D';
const FOREIGN = 'FF:FF:FF:FF';

test('both ends show the same six groups of five digits', async () => {
  const code = await safetyCodeFromSdps(sdp(VIEWER), sdp(HOST, HOST.toLowerCase()), sha256);
  expect(code).toMatch(/^(\d{5} ){5}\d{5}$/);
  // Swapping the ends changes nothing, because the fingerprints are sorted before hashing.
  expect(await safetyCodeFromSdps(sdp(HOST), sdp(VIEWER), sha256)).toBe(code);
  expect(await safetyCodeFromSdps(sdp(FOREIGN), sdp(VIEWER), sha256)).not.toBe(code);
});

test.each([
  ['a foreign line first', sdp(FOREIGN, HOST)],
  ['a foreign line last', sdp(HOST, FOREIGN)],
  ['a line that is no fingerprint', `${sdp(HOST)}a=fingerprint:sha-256 none`],
  ['no fingerprint', 'v=0\r\n'],
  ['no SDP', null],
])('%s gives no code', async (_what, altered) => {
  expect(extractFingerprint(altered)).toBeNull();
  expect(await safetyCodeFromSdps(sdp(VIEWER), altered, sha256)).toBeNull();
});

// Digits pair up into whole bytes: "fff" loses its last digit and reads 255, like "ff".
test.each([
  [
    'ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad',
    '01651 43774 62985 82971 68170 89965',
  ],
  ['ff', '00000 00000 00000 00000 00000 00255'],
  ['fff', '00000 00000 00000 00000 00000 00255'],
  ['', '00000 00000 00000 00000 00000 00000'],
])('the digest "%s" reads %s', (hex, digits) => {
  expect(digitsFromHexDigest(hex)).toBe(digits);
});
