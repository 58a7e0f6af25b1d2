// The servers through which two devices find a way to each other: a public STUN server, and the
// service's own relay when it hands out credentials.
import { errorForLog } from '#/api/ApiError';
import { apiFetch } from '#/api/apiClient';
import { fetchRelay, withRelay } from '#/api/relay';
import { STUN_PRIMARY_URL, STUN_SECONDARY_URL } from '#/build/endpoints';
import type { IceServer } from '#/platform/webrtc/peerTypes';

/** The relay's credentials run out; a session that lasts takes new ones this often. */
export const TURN_REFRESH_INTERVAL_MS = 20 * 60_000;

const TURN_PATH = '/turn/config';

export const FALLBACK_ICE_SERVERS: IceServer[] = [
  { urls: STUN_PRIMARY_URL },
  { urls: STUN_SECONDARY_URL },
];

/** Asks the service for its relay; fails when the service gives none. */
export async function fetchTurnIceServersStrict(
  apiUrl: string,
  token?: string | null,
): Promise<IceServer[]> {
  return fetchRelay(apiUrl + TURN_PATH, token);
}

/** The service's relay, or public servers alone when it can't be had. */
export async function fetchTurnIceServers(
  apiUrl: string,
  token?: string | null,
): Promise<IceServer[]> {
  try {
    return await fetchTurnIceServersStrict(apiUrl, token);
  } catch (error) {
    console.warn(
      '[TURN] Failed to fetch credentials, falling back to STUN only:',
      errorForLog(error),
    );
    return FALLBACK_ICE_SERVERS;
  }
}

/** New credentials for a running session, asked with the token that holds by then. */
export async function renewTurnIceServers(): Promise<IceServer[]> {
  return withRelay(await apiFetch(TURN_PATH, { method: 'POST' }));
}
