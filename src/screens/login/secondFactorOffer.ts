// How a pending second factor can be given. Security keys work on the web only.
import type { SecondFactorMethod } from '#/api/authentication';

type SecondFactorOffer = {
  /** Which code the user types; null when only a security key will do. */
  code: 'app' | 'recovery' | null;
  securityKey: boolean;
};

export function secondFactorOffer(methods: readonly SecondFactorMethod[]): SecondFactorOffer {
  const securityKey = methods.includes('webauthn');
  if (methods.includes('totp') || methods.length === 0) return { code: 'app', securityKey };
  return { code: methods.includes('recovery') ? 'recovery' : null, securityKey };
}
