// Signing in, staying signed in, signing out.
import { asList, asObject, asText } from '#/common/json';
import { deviceName, modelName } from '#/platform/device/deviceFacts';
import { ApiError } from './ApiError';
import { apiFetch } from './apiClient';
import { getStableClientId } from './clientId';
import { currentUiLocale } from './uiLocale';

export type TokenPair = { accessToken: string; refreshToken: string };

export type SecondFactorMethod = 'totp' | 'webauthn' | 'recovery';

/**
 * The literal `true` in `requires2fa` tells this apart from a token pair. The challenge token goes
 * back with the user's code through `apiVerify2fa`.
 */
export type SecondFactorChallenge = {
  requires2fa: true;
  challengeToken: string;
  methods: SecondFactorMethod[];
};

export type LoginResult = TokenPair | SecondFactorChallenge;

/**
 * Also the filter for what the service offers: a method that isn't in this list is dropped from a
 * challenge.
 */
const SECOND_FACTOR_METHODS: readonly SecondFactorMethod[] = ['totp', 'webauthn', 'recovery'];
const DEVICE_NAME_MAX_LENGTH = 128;

/** What tells the service which device signs in. */
async function deviceIdentity(): Promise<{ machineId?: string; deviceName?: string }> {
  // Trimming comes before the cut, so spaces at the front take none of the 128 places.
  const name = (deviceName || modelName || '').trim().slice(0, DEVICE_NAME_MAX_LENGTH);
  // Spreading an empty name adds no key, so the body leaves `deviceName` out instead of sending it
  // blank.
  return { machineId: await getStableClientId(), ...(name && { deviceName: name }) };
}

function post(path: string, body: object): Promise<unknown> {
  return apiFetch(path, { method: 'POST', body: JSON.stringify(body) });
}

function tokenPair(reply: unknown): TokenPair | null {
  // A reply that is no object becomes `{}`, so both fields are undefined and the result is null
  // instead of a TypeError.
  const { accessToken, refreshToken } = asObject(reply) ?? {};
  const pair = { accessToken: asText(accessToken), refreshToken: asText(refreshToken) };
  // Both tokens or none: an empty one counts as missing, so no caller holds a pair that can't be
  // renewed later.
  return pair.accessToken && pair.refreshToken
    ? { accessToken: pair.accessToken, refreshToken: pair.refreshToken }
    : null;
}

/**
 * The 500 is set here, not read from the reply: a reply without usable tokens fails as an
 * `ApiError`, with the complaint as its message.
 */
function requireTokens(reply: unknown, complaint: string): TokenPair {
  const tokens = tokenPair(reply);
  if (!tokens) throw new ApiError(500, complaint);
  return tokens;
}

function secondFactorMethods(list: unknown): SecondFactorMethod[] {
  // An unknown entry maps to an empty array, which `flatMap` drops: `['sms', 'totp']` gives
  // `['totp']`. The service's order stays, and so do duplicates.
  const known = (asList(list) ?? []).flatMap(
    (method) => SECOND_FACTOR_METHODS.find((one) => one === method) ?? [],
  );
  // A challenge has at least one method, even when the list is missing or holds only unknown ones.
  return known.length > 0 ? known : ['totp'];
}

function loginResult(reply: unknown): LoginResult {
  const { requires2fa, challengeToken, methods } = asObject(reply) ?? {};
  const challenge = asText(challengeToken);
  // Both signs are needed. With `requires2fa` but no challenge token the reply is read as a token
  // pair, and throws if it holds none.
  if (requires2fa === true && challenge) {
    return {
      requires2fa: true,
      challengeToken: challenge,
      methods: secondFactorMethods(methods),
    };
  }
  return requireTokens(reply, 'Réponse de connexion invalide');
}

export async function apiLogin(email: string, password: string): Promise<LoginResult> {
  // The identity is awaited before the request is sent, so the first call of a run may wait for
  // the client ID to be found.
  return loginResult(await post('/auth/login', { email, password, ...(await deviceIdentity()) }));
}

export async function apiVerifyMagicLink(token: string): Promise<LoginResult> {
  return loginResult(await post('/auth/magic-link/verify', { token, ...(await deviceIdentity()) }));
}

/**
 * Unlike the two calls above, this one accepts no further challenge: the reply holds tokens or the
 * call throws.
 */
export async function apiVerify2fa(challengeToken: string, code: string): Promise<TokenPair> {
  const body = { challengeToken, code, ...(await deviceIdentity()) };
  return requireTokens(await post('/auth/2fa/verify', body), 'Réponse de vérification invalide');
}

export async function apiRegister(
  email: string,
  password: string,
  firstName?: string,
): Promise<TokenPair> {
  const locale = currentUiLocale();
  // An empty first name or locale leaves its key out of the body.
  const body = {
    email,
    password,
    ...(firstName && { firstName }),
    ...(locale && { locale }),
    ...(await deviceIdentity()),
  };
  return requireTokens(await post('/auth/register', body), "Réponse d'inscription invalide");
}

export async function apiRefreshTokens(refreshToken: string): Promise<TokenPair> {
  // The reply must bring a new refresh token as well as an access token; one without it is
  // refused.
  const reply = await post('/auth/refresh', { refreshToken });
  return requireTokens(reply, 'Réponse de rafraîchissement invalide');
}

export async function apiRequestMagicLink(email: string, locale: string): Promise<void> {
  await post('/auth/magic-link', { email, locale, client: 'mobile' });
}

export async function apiRequestPasswordReset(email: string, locale: string): Promise<void> {
  await post('/auth/password-reset', { email, locale });
}

/** Never fails: signing out on this device goes on without the service. */
export async function apiLogout(): Promise<void> {
  await apiFetch('/auth/logout', { method: 'POST' }).catch(() => undefined);
}

/**
 * Unlike `apiLogout`, a failure here reaches the caller.
 */
export async function apiLogoutAll(): Promise<void> {
  await apiFetch('/auth/logout-all', { method: 'POST' });
}
