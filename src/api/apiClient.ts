// The road of every REST call that carries the signed-in user's token: one token, one shared
// refresh when it has expired, one repetition of the call.
import { API_URL } from '#/build/endpoints';
import { withTimeLimit } from '#/common/timeLimit';
import { ApiError, apiErrorFrom, type RenewResult } from './ApiError';
import { accountLife, endAccountLife } from './accountLife';
import { fetchInTime, fetchPrivately, type Reply } from './fetchInTime';
import {
  clearSecondFactorRequired,
  notifySecondFactorRequired,
  SECOND_FACTOR_REQUIRED,
} from './secondFactorSignal';
import { secondsLeft } from './tokenPayload';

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
// A phone itself waits for ever, and what waits holds up later calls. The assistant may think a while.
const CALL_LIMIT_MS = 120_000;

let token: string | null = null;
let renewable = true;
/** A token that looked outdated as it came: the phone's clock is ahead, and the next would look the same. */
let outdatedFromBirth: string | null = null;
let refreshHandler: RefreshHandler | null = null;
let refreshInFlight: Promise<string | null> | null = null;
let sessionRevokedHandler: (() => void) | null = null;

/** Sets the token that every call carries. A technician's can't be renewed. A session lasts from its
 * first token until the slot is cleared. */
export function setApiToken(next: string | null, options: { renewable?: boolean } = {}): void {
  const isRenewal = token !== null && next !== null;
  token = next;
  renewable = options.renewable ?? true;
  if (isRenewal) return;
  refreshInFlight = null;
  clearSecondFactorRequired();
  endAccountLife();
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
 * status but a success, and with another error when no reply came. */
export function apiFetch(path: string, options: RequestInit = {}): Promise<unknown> {
  const work = (signal: AbortSignal) => call(path, { ...options, signal });
  return withTimeLimit(CALL_LIMIT_MS, work, options.signal);
}

async function call(path: string, options: RequestInit): Promise<unknown> {
  const life = accountLife();
  const sentWith = token;
  let response = await send(path, options);
  let renewal: RenewResult | undefined;
  if (response.status === 401 && !life.aborted && mayRefresh(path)) {
    renewal = await renewRefusedToken(sentWith);
    if (renewal === 'fresh' && !life.aborted) response = await send(path, options);
  }
  if (response.ok) {
    const body = response.status === 204 ? '' : await response.text();
    return body.trim() === '' ? undefined : JSON.parse(body);
  }
  const body = await response.text().catch(() => '');
  const replaced = token !== null && life.aborted;
  const error = apiErrorFrom(response.status, body, replaced ? undefined : renewal);
  if (error.code === SECOND_FACTOR_REQUIRED && !life.aborted) notifySecondFactorRequired();
  throw error;
}

function send(path: string, options: RequestInit): Promise<Response> {
  const headers = new Headers(options.headers);
  if (!headers.has('Content-Type')) headers.set('Content-Type', 'application/json');
  if (token) headers.set('Authorization', `Bearer ${token}`);
  return fetchPrivately(API_URL + path, { ...options, headers });
}

function mayRefresh(path: string): boolean {
  return !NO_REFRESH_PREFIXES.some((prefix) => path.startsWith(prefix));
}

/** Whether a token holds is for the service to say: the phone's clock may be hours off, and serves only
 * to renew one ahead of its end. Whoever was refused asks here for another. */
export async function renewRefusedToken(refused: string | null): Promise<RenewResult> {
  if (!renewable) return 'revoked';
  return token !== null && token !== refused ? 'fresh' : renewApiToken();
}

/** A new token from the refresh handler; concurrent callers share one call of it. */
function refreshApiToken(): Promise<string | null> {
  if (refreshInFlight) return refreshInFlight;
  if (!refreshHandler) return Promise.resolve(null);
  const run = refreshHandler().finally(() => {
    if (refreshInFlight === run) refreshInFlight = null;
  });
  refreshInFlight = run;
  return run;
}

export async function renewApiToken(): Promise<RenewResult> {
  const renewed = await refreshApiToken().catch(() => null);
  if (renewed) return 'fresh';
  return token ? 'transient' : 'revoked';
}

/** A token that stays valid longer than the given time, or the best one there is: never that of whoever
 * has signed in meanwhile. */
export async function getFreshApiToken(
  leastValiditySeconds: number = DEFAULT_LEAST_VALIDITY_S,
): Promise<string | null> {
  if (!token) return null;
  const life = accountLife();
  const isOutdated = () => token !== null && (secondsLeft(token) ?? 0) <= leastValiditySeconds;
  if (isOutdated() && token !== outdatedFromBirth) {
    const isNew = (await renewApiToken()) === 'fresh';
    if (isNew && isOutdated()) outdatedFromBirth = token;
  }
  return life.aborted ? null : token;
}

/** Posts a code or password whose refusal is a 401, and gives null for that. An expired token is refused
 * in the same way, and must not make a right code look wrong. */
export async function apiCheck(path: string, body: unknown): Promise<Reply | null> {
  const life = accountLife();
  const send = async () => {
    const bearer = await getFreshApiToken();
    if (!bearer || life.aborted) throw new Error('NOT_AUTHENTICATED');
    const response = await fetchInTime(API_URL + path, {
      method: 'POST',
      headers: { Authorization: `Bearer ${bearer}`, 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    });
    return { bearer, response };
  };
  const { bearer, response } = await send();
  if (response.status !== 401) return response;
  if (!(await isTokenTaken())) throw new Error('HTTP 401');
  if (token === bearer) return null;
  const { response: second } = await send();
  return second.status === 401 ? null : second;
}

/** Asks the service for something that takes no code, which also renews a token that has run out. */
function isTokenTaken(): Promise<boolean> {
  return apiFetch('/auth/me').then(
    () => true,
    (error) => error instanceof ApiError && error.status !== 401,
  );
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
