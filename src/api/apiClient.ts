// The road of every REST call that carries the signed-in user's token: one token, one shared
// refresh when it has expired, one repetition of the call.
import { API_URL } from '#/build/endpoints';
import { apiErrorFrom } from './ApiError';
import { notifySecondFactorRequired, SECOND_FACTOR_REQUIRED } from './secondFactorSignal';
import { jwtExpSeconds } from './tokenPayload';

/** "fresh": a new token is in place. "transient": the old one still stands, try again later.
 * "revoked": there is none any more. */
export type RenewResult = 'fresh' | 'transient' | 'revoked';

type RefreshHandler = () => Promise<string | null>;

// A 401 from these means wrong credentials or a dead refresh token, not an expired access token.
const NO_REFRESH_PREFIXES = [
  '/auth/login',
  '/auth/register',
  '/auth/refresh',
  '/auth/2fa/verify',
  '/auth/magic-link',
  '/auth/password-reset',
  '/auth/verify-email',
  '/auth/webauthn/authenticate',
];

const DEFAULT_LEAST_VALIDITY_S = 120;

let token: string | null = null;
let refreshHandler: RefreshHandler | null = null;
let refreshInFlight: Promise<string | null> | null = null;
let sessionRevokedHandler: (() => void) | null = null;

export function setApiToken(next: string | null): void {
  token = next;
}

export function getApiToken(): string | null {
  return token;
}

export function getApiBaseUrl(): string {
  return API_URL;
}

export function setRefreshHandler(handler: RefreshHandler | null): void {
  refreshHandler = handler;
}

/** The JSON reply of a REST call, or undefined when it has none. Fails with `ApiError` on every
 * status but a success, and with the platform's own error when no reply came. */
export async function apiFetch(path: string, options: RequestInit = {}): Promise<unknown> {
  let response = await send(path, options);
  if (response.status === 401 && mayRefresh(path) && (await refreshApiToken())) {
    response = await send(path, options);
  }
  if (response.ok) {
    const body = response.status === 204 ? '' : await response.text();
    return body.trim() === '' ? undefined : JSON.parse(body);
  }
  const error = apiErrorFrom(response.status, await response.text().catch(() => ''));
  if (error.code === SECOND_FACTOR_REQUIRED) notifySecondFactorRequired();
  throw error;
}

function send(path: string, options: RequestInit): Promise<Response> {
  const headers = new Headers(options.headers);
  if (!headers.has('Content-Type')) headers.set('Content-Type', 'application/json');
  if (token) headers.set('Authorization', `Bearer ${token}`);
  return fetch(API_URL + path, { ...options, headers });
}

function mayRefresh(path: string): boolean {
  return refreshHandler !== null && !NO_REFRESH_PREFIXES.some((prefix) => path.startsWith(prefix));
}

/** A new token from the refresh handler; concurrent callers share one call of it. */
export function refreshApiToken(): Promise<string | null> {
  if (refreshInFlight) return refreshInFlight;
  if (!refreshHandler) return Promise.resolve(null);
  refreshInFlight = refreshHandler().finally(() => {
    refreshInFlight = null;
  });
  return refreshInFlight;
}

export async function renewApiToken(): Promise<RenewResult> {
  const renewed = await refreshApiToken().catch(() => null);
  if (renewed) return 'fresh';
  return token ? 'transient' : 'revoked';
}

/** A token that stays valid longer than the given time, or the best one there is. */
export async function getFreshApiToken(
  leastValiditySeconds: number = DEFAULT_LEAST_VALIDITY_S,
): Promise<string | null> {
  if (!token) return null;
  const expiry = jwtExpSeconds(token);
  const now = Math.floor(Date.now() / 1000);
  if (expiry === null || expiry - now <= leastValiditySeconds) await renewApiToken();
  return token;
}

/** Whether a failed refresh ends the account session; passing troubles don't. */
export function doitPurgerLaSession(error: unknown): boolean {
  if (typeof error !== 'object' || error === null || !('status' in error)) return false;
  return error.status === 401 || error.status === 403;
}

export function setSessionRevokedHandler(handler: (() => void) | null): void {
  sessionRevokedHandler = handler;
}

/** Called when the signalling server says that the account's session was revoked. */
export function triggerSessionRevoked(): void {
  sessionRevokedHandler?.();
}
