// The six-digit codes of authenticator apps (RFC 6238, with the usual 30 seconds and SHA-1).
import { createHmac, randomBytes } from 'node:crypto';
import type { SecondFactor } from './records.ts';
import { sameText } from './secrets.ts';

const STEP_MS = 30_000;
const BASE32 = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';

export function makeTotpSecret(): string {
  return Array.from(randomBytes(32), (byte) => BASE32[byte % 32]).join('');
}

function bytesOf(secret: string): Buffer {
  const bits = Array.from(secret, (letter) => BASE32.indexOf(letter).toString(2).padStart(5, '0'));
  const bytes = bits.join('').match(/.{8}/g) ?? [];
  return Buffer.from(bytes.map((byte) => Number.parseInt(byte, 2)));
}

function codeOf(secret: string, step: number): string {
  const counter = Buffer.alloc(8);
  counter.writeBigUInt64BE(BigInt(step));
  const mac = createHmac('sha1', bytesOf(secret)).update(counter).digest();
  const number = mac.readUInt32BE((mac.at(-1) ?? 0) & 15) & 0x7fffffff;
  return String(number % 1_000_000).padStart(6, '0');
}

/** The time step whose code this is, one step of clock difference allowed; null for a wrong code or
 * one that was already used. */
export function stepOfCode(
  factor: Pick<SecondFactor, 'secret' | 'lastStep'>,
  code: string,
  now: number,
): number | null {
  const current = Math.floor(now / STEP_MS);
  const steps = [current - 1, current, current + 1].filter((step) => step > factor.lastStep);
  return steps.find((step) => sameText(codeOf(factor.secret, step), code)) ?? null;
}

/** The code that an authenticator shows, or the next one when that was already used. */
export function usableCode(factor: Pick<SecondFactor, 'secret' | 'lastStep'>, now: number): string {
  return codeOf(factor.secret, Math.max(Math.floor(now / STEP_MS), factor.lastStep + 1));
}
