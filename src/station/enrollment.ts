// Becoming a client station, and ceasing to be one.
import { getApiBaseUrl } from '#/api/apiClient';
import { fetchInTime, type Reply } from '#/api/fetchInTime';
import { asId, asText } from '#/common/json';
import { patchSettings } from '#/settings/settingsStore';
import { normalizeEnrollmentCode } from './enrollmentCode';
import { readReply, renewStationToken } from './stationApi';
import {
  clearStation,
  getStationIdentity,
  type StationIdentity,
  saveStation,
  setStationServerState,
} from './stationStore';
import { endTechnicianSession, getTechnicianToken } from './technicianSession';

export type StationErrorCode =
  | 'CODE_FORMAT'
  | 'CODE_INVALID'
  | 'CLIENT_ID_TAKEN'
  | 'RATE_LIMITED'
  | 'SERVER_ERROR'
  | 'NETWORK'
  | 'NOT_TECHNICIAN'
  | 'STILL_ENROLLED';

export class StationError extends Error {
  override readonly name = 'StationError';
  readonly code: StationErrorCode;

  constructor(code: StationErrorCode) {
    super(code);
    this.code = code;
  }
}

type StationDevice = {
  clientId: string;
  hostname?: string | null;
  osVersion?: string | null;
};

const HOSTNAME_MAX_LENGTH = 255;
const OS_VERSION_MAX_LENGTH = 100;

async function request(path: string, options: RequestInit): Promise<Reply> {
  try {
    return await fetchInTime(getApiBaseUrl() + path, options);
  } catch {
    throw new StationError('NETWORK');
  }
}

export function enrollErrorFor(status: number): StationErrorCode {
  switch (status) {
    case 400:
      return 'CODE_FORMAT';
    case 401:
    case 404:
      return 'CODE_INVALID';
    case 409:
      return 'CLIENT_ID_TAKEN';
    case 429:
      return 'RATE_LIMITED';
    default:
      return 'SERVER_ERROR';
  }
}

/** Makes this device a client station; the app changes its mode by itself. */
export async function enrollClientStation(
  codeText: string,
  { clientId, hostname, osVersion }: StationDevice,
): Promise<StationIdentity> {
  const code = normalizeEnrollmentCode(codeText);
  if (!code) throw new StationError('CODE_FORMAT');
  const response = await request('/machines/client-station/enroll', {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({
      code,
      clientId,
      platform: 'android',
      operatingSystem: 'Android',
      ...(hostname && { hostname: hostname.slice(0, HOSTNAME_MAX_LENGTH) }),
      ...(osVersion && { osVersion: osVersion.slice(0, OS_VERSION_MAX_LENGTH) }),
    }),
  });
  if (!response.ok) throw new StationError(enrollErrorFor(response.status));
  const reply = await readReply(response);
  const machineId = asId(reply.machineId);
  const [token, secret] = [reply.machineToken, reply.machineSecret].map(asText);
  if (machineId === undefined || token === undefined || secret === undefined) {
    throw new StationError('SERVER_ERROR');
  }
  const base = { machineId, clientId: asId(reply.clientId) ?? clientId };
  // Whoever used the phone before may have let everybody in.
  await patchSettings({ autoAccept: false }).catch(() => undefined);
  return saveStation(base, token, secret);
}

/** Ends the enrolment on behalf of the technician who is signed in. */
export async function unenrollClientStation(): Promise<void> {
  const token = getTechnicianToken();
  const identity = getStationIdentity();
  if (!token || !identity) throw new StationError('NOT_TECHNICIAN');
  const response = await request(
    `/machines/${encodeURIComponent(identity.machineId)}/client-station`,
    { method: 'DELETE', headers: { Authorization: `Bearer ${token}` } },
  );
  // The service has forgotten the station already when it doesn't find it.
  if (!response.ok && response.status !== 404) throw new StationError('SERVER_ERROR');
  await forgetStation();
}

/** Gives up an enrolment that the service no longer knows; refuses while it may still stand. */
export async function leaveRevokedStation(): Promise<void> {
  if (getStationIdentity()) {
    const renewal = await renewStationToken();
    if (renewal === 'fresh') {
      setStationServerState('unknown');
      throw new StationError('STILL_ENROLLED');
    }
    if (renewal === 'transient') throw new StationError('NETWORK');
  }
  await forgetStation();
}

async function forgetStation(): Promise<void> {
  endTechnicianSession('unenrolled');
  // On a station the switch let in its owner only; from now on it would let in anybody.
  await patchSettings({ autoAccept: false }).catch(() => undefined);
  await clearStation();
}
