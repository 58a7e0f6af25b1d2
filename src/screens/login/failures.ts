// What the screen says when a way into the account was refused, or when no answer came.
import { ApiError } from '#/api/ApiError';
import type { TextKey } from '#/i18n/i18n';

export type Road = 'password' | 'link' | 'secondFactor' | 'signUp';

export type Complaint = {
  text: TextKey;
  /** How many more wrong attempts the service allows, when it says so. */
  attemptsRemaining?: number | undefined;
};

type Failure = { complaint: Complaint } | { lockedMinutes: number };

const REFUSALS: Record<Road, { [status: number]: TextKey; countsAttempts?: true }> = {
  password: { 401: 'login.errInvalid', 403: 'login.errLocked', countsAttempts: true },
  link: { 401: 'login.errMagicLinkInvalid', 403: 'login.errLocked' },
  secondFactor: {
    401: 'login.twofa.errInvalid',
    403: 'login.twofa.errLocked',
    countsAttempts: true,
  },
  signUp: { 409: 'signup.errEmailExists' },
};

export function failureOf(road: Road, error: unknown): Failure {
  const refusals = REFUSALS[road];
  const text = error instanceof ApiError ? refusals[error.status] : undefined;
  if (!text || !(error instanceof ApiError)) return { complaint: { text: 'login.errNetwork' } };
  const { status, retryAfterMinutes, attemptsRemaining } = error;
  if (status === 403 && retryAfterMinutes !== undefined) {
    return { lockedMinutes: retryAfterMinutes };
  }
  const counts = status === 401 && refusals.countsAttempts;
  return { complaint: { text, attemptsRemaining: counts ? attemptsRemaining : undefined } };
}

/** Whether the service answered at all, be it with a refusal or with a reply that can't be read. */
export function wasAnswered(error: unknown): boolean {
  return error instanceof ApiError || error instanceof SyntaxError;
}
