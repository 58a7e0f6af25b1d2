// The service's bearer tokens: JSON Web Tokens, signed with a key that lives as long as the lab.
import { createHmac, randomBytes, randomUUID } from 'node:crypto';
import type { Identity } from '../identity.ts';
import type { Clock } from './Clock.ts';
import { sameText } from './secrets.ts';

export type Claims = {
  who: Identity;
  /** The account behind the token, for readers that only know the standard claims. */
  sub: string;
  /** Names what the token stands on: it is worthless as soon as that is gone. */
  ref: string;
  iat: number;
  exp: number;
  jti: string;
};

const HEADER = encode({ alg: 'HS256', typ: 'JWT' });

function encode(value: object): string {
  return Buffer.from(JSON.stringify(value)).toString('base64url');
}

export class Tokens {
  readonly #key = randomBytes(32);
  readonly #clock: Clock;

  constructor(clock: Clock) {
    this.#clock = clock;
  }

  issue(who: Identity, sub: string, ref: string, lifetimeMs: number): string {
    const iat = Math.floor(this.#clock.now() / 1000);
    const exp = iat + Math.ceil(lifetimeMs / 1000);
    const claims: Claims = { who, sub, ref, iat, exp, jti: randomUUID() };
    const signed = `${HEADER}.${encode(claims)}`;
    return `${signed}.${this.#sign(signed)}`;
  }

  /** The claims of a genuine token that has not expired, or null. */
  read(token: string): Claims | null {
    const [header = '', payload = '', signature = ''] = token.split('.');
    if (!sameText(this.#sign(`${header}.${payload}`), signature)) return null;
    // Only what was issued here gets this far, so the form is known.
    const claims: Claims = JSON.parse(Buffer.from(payload, 'base64url').toString());
    return claims.exp * 1000 > this.#clock.now() ? claims : null;
  }

  #sign(text: string): string {
    return createHmac('sha256', this.#key).update(text).digest('base64url');
  }
}
