// The servers through which two devices find a way to each other: public ones that tell a device its
// own address, and the service's relay, over which they meet when no direct way leads there.
import { STUN_PRIMARY_URL, STUN_SECONDARY_URL } from '#/build/endpoints';
import { asList, asObject, asText } from '#/common/json';
import { withTimeLimit } from '#/common/timeLimit';
import type { IceServer } from '#/platform/webrtc/peerTypes';
import { errorForLog } from './ApiError';
import { apiFetch, getApiToken } from './apiClient';
import { fetchInTime } from './fetchInTime';
import { guestUrl } from './guests';

/** The relay's credentials run out; a session that lasts takes new ones this often. */
export const TURN_REFRESH_INTERVAL_MS = 20 * 60_000;

const TURN_PATH = '/turn/config';
const GUEST_TURN_PATH = '/turn-credentials';

/** Most connections come up without the relay, and one that is told later still serves. */
const START_LIMIT_MS = 2000;

const STUN: IceServer = { urls: STUN_PRIMARY_URL };

export const FALLBACK_ICE_SERVERS: IceServer[] = [STUN, { urls: STUN_SECONDARY_URL }];

/** Whoever starts without the relay asks again: the service may only have been slow to tell. */
export function hasRelay(iceServers: readonly IceServer[]): boolean {
  return iceServers.some(({ credential }) => credential !== undefined);
}

/** Asks the service for its relay; fails when the service gives none. */
export async function fetchTurnIceServersStrict(
  apiUrl: string,
  token?: string | null,
): Promise<IceServer[]> {
  return fetchRelay(apiUrl + TURN_PATH, token);
}

/** The service's relay, or public servers alone when it can't be had in time. A token that is still being
 * renewed takes a part of that time. */
export async function fetchTurnIceServers(
  apiUrl: string,
  token?: string | null | Promise<string | null>,
): Promise<IceServer[]> {
  try {
    return await withTimeLimit(START_LIMIT_MS, async (signal) => {
      const bearer = await token;
      // Whoever asks with the account's token has it renewed when the service refuses it.
      if (bearer && bearer === getApiToken()) return renewTurnIceServers(signal);
      return fetchRelay(apiUrl + TURN_PATH, bearer, START_LIMIT_MS);
    });
  } catch (error) {
    console.warn(
      '[TURN] Failed to fetch credentials, falling back to STUN only:',
      errorForLog(error),
    );
    return FALLBACK_ICE_SERVERS;
  }
}

/** New credentials for a running session, asked with the token that holds by then. */
export async function renewTurnIceServers(signal?: AbortSignal): Promise<IceServer[]> {
  return withRelay(await apiFetch(TURN_PATH, { method: 'POST', signal }));
}

/** The relay of a guest session; fails when the service gives none. */
export async function fetchGuestTurnIceServersStrict(hostToken: string): Promise<IceServer[]> {
  return fetchRelay(guestUrl(GUEST_TURN_PATH), hostToken);
}

/** Never fails: without a relay the phone still hosts where a direct connection is possible. */
export async function fetchGuestTurnIceServers(hostToken: string): Promise<IceServer[]> {
  try {
    return await fetchRelay(guestUrl(GUEST_TURN_PATH), hostToken, START_LIMIT_MS);
  } catch (error) {
    console.warn('[Guest] TURN credentials failed, falling back to STUN only:', errorForLog(error));
    return [STUN];
  }
}

async function fetchRelay(
  url: string,
  token?: string | null,
  limitMs?: number,
): Promise<IceServer[]> {
  const headers: Record<string, string> = token ? { Authorization: `Bearer ${token}` } : {};
  const response = await fetchInTime(url, { method: 'POST', headers }, limitMs);
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return withRelay(await response.json());
}

/** The public server, then the relay that the reply names. */
function withRelay(reply: unknown): IceServer[] {
  const relay = asObject(reply);
  const urls = asText(relay?.urls) ?? asList(relay?.urls)?.filter((url) => typeof url === 'string');
  const username = asText(relay?.username);
  const credential = asText(relay?.credential);
  if (!urls || urls.length === 0 || username === undefined || credential === undefined) {
    throw new Error('The service sent no relay');
  }
  return [STUN, { urls, username, credential }];
}
