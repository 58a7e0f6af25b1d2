// A REST reply that is not a success, with what its body says.
import { asNumber, asObject, asText, parseJson } from '#/common/json';

type ErrorBody = {
  attemptsRemaining?: number;
  retryAfterMinutes?: number;
  code?: string;
  detail?: string;
};

// Only these replies count attempts and carry codes for the screens.
const CODED_STATUSES = [401, 403, 409];

export class ApiError extends Error {
  override readonly name = 'ApiError';
  readonly status: number;
  readonly attemptsRemaining: number | undefined;
  readonly retryAfterMinutes: number | undefined;
  readonly code: string | undefined;
  readonly detail: string | undefined;

  constructor(status: number, message: string, body: ErrorBody = {}) {
    super(message);
    this.status = status;
    this.attemptsRemaining = body.attemptsRemaining;
    this.retryAfterMinutes = body.retryAfterMinutes;
    this.code = body.code;
    this.detail = body.detail;
  }
}

export function apiErrorFrom(status: number, body: string): ApiError {
  const members = asObject(parseJson(body)) ?? {};
  const coded = CODED_STATUSES.includes(status);
  return new ApiError(status, body || `HTTP ${status}`, {
    attemptsRemaining: coded ? asNumber(members.attemptsRemaining) : undefined,
    retryAfterMinutes: coded ? asNumber(members.retryAfterMinutes) : undefined,
    code: coded ? asText(members.code) : undefined,
    detail: asText(members.message) ?? asText(members.detail) ?? asText(members.error),
  });
}
