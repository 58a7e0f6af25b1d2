// Guest sessions: a phone without an account is reached by a temporary ID and a code.
import { asNumber, asObject, asText } from '#/common/json';
import { errorForLog } from './ApiError';
import { apiCheck, getApiBaseUrl } from './apiClient';
import { fetchInTime } from './fetchInTime';

export type GuestSession = {
  /** The temporary nine digits that viewers type. */
  clientId: string;
  /** Six characters that the phone's user reads out. */
  code: string;
  hostToken: string;
  expiresAt: string;
  /** Seconds left when the session was made. */
  expiresIn: number;
};

export class GuestRateLimitError extends Error {
  override readonly name = 'GuestRateLimitError';
  readonly retryAfterSeconds: number | undefined;

  constructor(retryAfterSeconds?: number) {
    super('RATE_LIMITED');
    this.retryAfterSeconds = retryAfterSeconds;
  }
}

const REVOKE_LIMIT_MS = 2000;

export const guestUrl = (path = '') => `${getApiBaseUrl()}/guest/sessions${path}`;

export async function createGuestSession(): Promise<GuestSession> {
  const response = await fetchInTime(guestUrl(), {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
  });
  if (response.status === 429) {
    const seconds = Number(response.headers.get('retry-after'));
    throw new GuestRateLimitError(Number.isFinite(seconds) && seconds > 0 ? seconds : undefined);
  }
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  const session = asObject(await response.json()) ?? {};
  const [clientId, code, hostToken] = [session.clientId, session.code, session.hostToken].map(
    asText,
  );
  if (!clientId || !code || !hostToken) throw new Error('The service sent no guest session');
  return {
    clientId,
    code,
    hostToken,
    expiresAt: asText(session.expiresAt) ?? '',
    expiresIn: asNumber(session.expiresIn) ?? 0,
  };
}

/** Gives the session back; the service forgets it by itself when this does not arrive. */
export async function revokeGuestSession(hostToken: string): Promise<void> {
  const headers = { Authorization: `Bearer ${hostToken}` };
  try {
    await fetchInTime(guestUrl('/self'), { method: 'DELETE', headers }, REVOKE_LIMIT_MS);
  } catch (error) {
    console.warn('[Guest] revoke failed (best-effort):', errorForLog(error));
  }
}

/** The token for one connection to a guest's phone, or null when the code is wrong. */
export async function verifyGuestCode(
  clientId: string,
  code: string,
): Promise<{ guestToken: string } | null> {
  const response = await apiCheck(`/guest/sessions/${encodeURIComponent(clientId)}/verify`, {
    code,
  });
  if (!response) return null;
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  const guestToken = asText(asObject(await response.json())?.guestToken);
  if (!guestToken) throw new Error('The service sent no guest token');
  return { guestToken };
}
