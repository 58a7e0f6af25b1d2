// How a client station speaks for itself: with its machine token, which its secret renews.
import type { RenewResult } from '#/api/ApiError';
import { getApiBaseUrl } from '#/api/apiClient';
import { fetchInTime, type Reply } from '#/api/fetchInTime';
import type { HostDeviceRegistration } from '#/api/machines';
import { creerVolUnique } from '#/api/singleFlight';
import { secondsLeft } from '#/api/tokenPayload';
import { asObject, asText, parseJson } from '#/common/json';
import {
  getStationIdentity,
  getStoredMachineToken,
  readStationSecret,
  setStationMachineToken,
  setStationServerState,
} from './stationStore';

const DEFAULT_LEAST_VALIDITY_S = 300;

const shareRenewal = creerVolUnique<RenewResult>(() => undefined);

export function renewStationToken(): Promise<RenewResult> {
  return shareRenewal(renew);
}

async function renew(): Promise<RenewResult> {
  const identity = getStationIdentity();
  let response: Reply;
  let token: string | undefined;
  try {
    const machineSecret = identity && (await readStationSecret());
    if (!identity || !machineSecret) return denied();
    response = await fetchInTime(`${getApiBaseUrl()}/machines/prelogin/token`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ machineClientId: identity.clientId, machineSecret }),
    });
    token = asText((await readReply(response)).machineToken);
  } catch {
    return 'transient';
  }
  if (getStationIdentity() !== identity) return 'revoked';
  if (response.status === 401 || response.status === 403) return denied();
  if (!response.ok || !token) return 'transient';
  await setStationMachineToken(token);
  return 'fresh';
}

function denied(): 'revoked' {
  setStationServerState('denied');
  return 'revoked';
}

export async function readReply(response: Reply) {
  return asObject(parseJson(await response.text())) ?? {};
}

/** A machine token that stays valid longer than the given time, or the best one there is. */
export async function getStationMachineToken(
  leastValiditySeconds: number = DEFAULT_LEAST_VALIDITY_S,
): Promise<string | null> {
  const held = getStoredMachineToken();
  if (held && (secondsLeft(held) ?? 0) > leastValiditySeconds) return held;
  return (await renewStationToken()) === 'revoked' ? null : getStoredMachineToken();
}

/** `renewal` tells what became of the token after a refusal, which "transient" may be its fault. */
export type StationReply = Reply & { renewal?: RenewResult };

/** The raw reply to a call with the station's own token. It is sent once more when the service refuses
 * the token, whatever the phone's clock says of it, and gives a new one. */
export async function stationFetch(
  path: string,
  options: RequestInit = {},
  refusesToken: (reply: Reply) => boolean | Promise<boolean> = ({ status }) => status === 401,
): Promise<StationReply> {
  const send = (token: string) => {
    const headers = new Headers(options.headers);
    if (options.body && !headers.has('Content-Type')) {
      headers.set('Content-Type', 'application/json');
    }
    headers.set('Authorization', `Bearer ${token}`);
    return fetchInTime(getApiBaseUrl() + path, { ...options, headers });
  };
  const token = await getStationMachineToken();
  if (!token) throw new Error('NO_MACHINE_TOKEN');
  const response = await send(token);
  if (!(await refusesToken(response))) return response;
  const renewal = await renewStationToken();
  const renewed = renewal === 'fresh' && getStoredMachineToken();
  return { ...(renewed ? await send(renewed) : response), renewal };
}

/** Whether a refusal can mean that the service no longer knows this station. */
export function refusesStation({ status, renewal }: StationReply): boolean {
  return status === 403 || (status === 401 && renewal !== 'transient');
}

/** Registers this station as a host. Fails with "HTTP " and the status. */
export async function registerStationHost(registration: HostDeviceRegistration): Promise<void> {
  const response = await stationFetch('/machines/host/register', {
    method: 'POST',
    body: JSON.stringify(registration),
  });
  if (!response.ok) {
    if (refusesStation(response)) setStationServerState('denied');
    throw new Error(`HTTP ${response.status}`);
  }
  const { clientStation } = await readReply(response);
  setStationServerState(clientStation === true ? 'confirmed' : 'denied');
}
