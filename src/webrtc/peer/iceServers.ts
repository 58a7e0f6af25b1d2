// The servers through which two devices find a way to each other: a public STUN server, and the
// service's own relay when it hands out credentials.
import { apiFetch } from '#/api/apiClient';
import { STUN_PRIMARY_URL, STUN_SECONDARY_URL } from '#/build/endpoints';
import { asList, asObject, asText } from '#/common/json';
import type { IceServer } from '#/platform/peerTypes';

/** The relay's credentials run out; a session that lasts takes new ones this often. */
export const TURN_REFRESH_INTERVAL_MS = 20 * 60_000;

export const FALLBACK_ICE_SERVERS: IceServer[] = [
  { urls: STUN_PRIMARY_URL },
  { urls: STUN_SECONDARY_URL },
];

function withRelay(answer: unknown): IceServer[] {
  const relay = asObject(answer);
  const urls = asText(relay?.urls) ?? asList(relay?.urls)?.filter((url) => typeof url === 'string');
  const username = asText(relay?.username);
  const credential = asText(relay?.credential);
  if (!urls || urls.length === 0 || username === undefined || credential === undefined) {
    throw new Error('The relay answer names no relay');
  }
  return [{ urls: STUN_PRIMARY_URL }, { urls, username, credential }];
}

/** Asks the service for its relay; fails when the service gives none. */
export async function fetchTurnIceServersStrict(
  apiUrl: string,
  token?: string | null,
): Promise<IceServer[]> {
  const headers: Record<string, string> = token ? { Authorization: `Bearer ${token}` } : {};
  const response = await fetch(`${apiUrl}/turn/config`, { method: 'POST', headers });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return withRelay(await response.json());
}

/** The service's relay, or public servers alone when it can't be had. */
export async function fetchTurnIceServers(
  apiUrl: string,
  token?: string | null,
): Promise<IceServer[]> {
  try {
    return await fetchTurnIceServersStrict(apiUrl, token);
  } catch (error) {
    console.warn('[TURN] Failed to fetch credentials, falling back to STUN only:', error);
    return FALLBACK_ICE_SERVERS;
  }
}

/** New credentials for a running session, asked with the token that holds by then. */
export async function renewTurnIceServers(): Promise<IceServer[]> {
  return withRelay(await apiFetch('/turn/config', { method: 'POST' }));
}
