// The service's relay, over which two devices meet when no direct way leads from one to the other.
import { STUN_PRIMARY_URL } from '#/build/endpoints';
import { asList, asObject, asText } from '#/common/json';
import type { IceServer } from '#/platform/webrtc/peerTypes';
import { fetchInTime } from './fetchInTime';

/** Most connections come up without the relay, so they don't wait long for it. */
const LIMIT_MS = 8000;

/** Asks at this address; fails when the service gives no relay. */
export async function fetchRelay(url: string, token?: string | null): Promise<IceServer[]> {
  const headers: Record<string, string> = token ? { Authorization: `Bearer ${token}` } : {};
  const response = await fetchInTime(url, { method: 'POST', headers }, LIMIT_MS);
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return withRelay(await response.json());
}

/** A public server that tells a device its own address, then the relay that the reply names. */
export function withRelay(reply: unknown): IceServer[] {
  const relay = asObject(reply);
  const urls = asText(relay?.urls) ?? asList(relay?.urls)?.filter((url) => typeof url === 'string');
  const username = asText(relay?.username);
  const credential = asText(relay?.credential);
  if (!urls || urls.length === 0 || username === undefined || credential === undefined) {
    throw new Error('The service sent no relay');
  }
  return [{ urls: STUN_PRIMARY_URL }, { urls, username, credential }];
}
