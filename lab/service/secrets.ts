// How the service makes secrets and keeps them: never the secret itself, only what proves it.
import { createHash, randomBytes, randomInt, scrypt, timingSafeEqual } from 'node:crypto';

export function makeSecret(): string {
  return randomBytes(32).toString('base64url');
}

// Without characters that are easily taken for one another.
const READABLE = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

/** A secret that people read and type. */
export function makeCode(length: number, alphabet = READABLE): string {
  return Array.from({ length }, () => alphabet[randomInt(alphabet.length)]).join('');
}

/** Enough for secrets that nobody could guess anyway; passwords need `hashPassword`. */
export function digest(secret: string): string {
  return createHash('sha256').update(secret).digest('hex');
}

export function sameText(one: string, other: string): boolean {
  const [bytes, others] = [Buffer.from(one), Buffer.from(other)];
  return bytes.length === others.length && timingSafeEqual(bytes, others);
}

function stretch(password: string, salt: string): Promise<string> {
  return new Promise((resolve, reject) => {
    scrypt(password, salt, 32, (error, key) =>
      error ? reject(error) : resolve(key.toString('hex')),
    );
  });
}

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16).toString('hex');
  return `${salt}:${await stretch(password, salt)}`;
}

/** Takes as long without a hash as with one, so that nobody learns which accounts exist. */
export async function isPassword(password: string, hash: string | null): Promise<boolean> {
  const [salt = '', key = ''] = hash?.split(':') ?? [];
  return sameText(await stretch(password, salt), key);
}

/** The rules that every chosen password meets. */
export function isStrongPassword(password: string): boolean {
  const kinds = [/[A-Z]/, /[a-z]/, /[0-9]/, /[^A-Za-z0-9]/];
  return password.length >= 10 && kinds.every((kind) => kind.test(password));
}
