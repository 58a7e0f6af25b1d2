// A REST reply that is not a success, with what its body says.
import { asList, asNumber, asObject, asText, parseJson } from '#/common/json';

/** "fresh": a new token is in place. "transient": the old one still stands, try again later.
 * "revoked": there is none any more. */
export type RenewResult = 'fresh' | 'transient' | 'revoked';

type Details = {
  attemptsRemaining?: number | undefined;
  retryAfterMinutes?: number | undefined;
  code?: string | undefined;
  detail?: string | undefined;
  renewal?: RenewResult | undefined;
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
  /** What became of the token after a 401: "transient" says that the 401 may be the token's fault. */
  readonly renewal: RenewResult | undefined;

  constructor(status: number, message: string, details: Details = {}) {
    super(message);
    this.status = status;
    this.attemptsRemaining = details.attemptsRemaining;
    this.retryAfterMinutes = details.retryAfterMinutes;
    this.code = details.code;
    this.detail = details.detail;
    this.renewal = details.renewal;
  }
}

/** Validators give one reason for each field. */
function reasonIn(message: unknown): string | undefined {
  const reasons = asList(message)?.filter((reason) => typeof reason === 'string');
  return reasons ? reasons.join(', ') || undefined : asText(message);
}

export function apiErrorFrom(status: number, body: string, renewal?: RenewResult): ApiError {
  const members = asObject(parseJson(body)) ?? {};
  const coded = CODED_STATUSES.includes(status);
  return new ApiError(status, body || `HTTP ${status}`, {
    attemptsRemaining: coded ? asNumber(members.attemptsRemaining) : undefined,
    retryAfterMinutes: coded ? asNumber(members.retryAfterMinutes) : undefined,
    code: coded ? asText(members.code) : undefined,
    detail: reasonIn(members.message) ?? asText(members.detail) ?? asText(members.error),
    renewal,
  });
}

/** True when a failed load means that the session is over: sign out. Any other failure, a 401 whose
 * refresh failed for a passing reason included, is an ordinary load failure. */
export function endsSession(error: unknown): boolean {
  if (!(error instanceof ApiError) || error.status !== 401) return false;
  return error.renewal === 'fresh' || error.renewal === 'revoked';
}

/** What a log may say of an error: never a reply's text, which can hold secrets. */
export function errorForLog(error: unknown): string {
  if (error instanceof ApiError) return `HTTP ${error.status}`;
  if (!(error instanceof Error)) return typeof error;
  return error instanceof SyntaxError ? error.name : `${error.name}: ${error.message}`;
}
