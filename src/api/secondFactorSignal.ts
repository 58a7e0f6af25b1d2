// The service's word that the account's organisation requires a second factor, on its way from a
// REST reply to the shell's banner.
import type { TextKey } from '#/i18n/i18n';

export const SECOND_FACTOR_REQUIRED = 'SECOND_FACTOR_REQUIRED';
const SECOND_FACTOR_LAST_CREDENTIAL = 'SECOND_FACTOR_LAST_CREDENTIAL';
const SECOND_FACTOR_LAST_TOTP = 'SECOND_FACTOR_LAST_TOTP';

type Handler = (required: boolean) => void;

let handler: Handler | null = null;

export function setSecondFactorRequiredHandler(next: Handler | null): void {
  handler = next;
}

export function notifySecondFactorRequired(): void {
  handler?.(true);
}

export function clearSecondFactorRequired(): void {
  handler?.(false);
}

export function secondFactorMessageKey(code: string | undefined): TextKey | null {
  switch (code) {
    case SECOND_FACTOR_REQUIRED:
      return 'secondFactor.required';
    case SECOND_FACTOR_LAST_CREDENTIAL:
    case SECOND_FACTOR_LAST_TOTP:
      return 'secondFactor.lastFactor';
    default:
      return null;
  }
}
