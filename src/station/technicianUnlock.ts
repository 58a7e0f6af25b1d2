// A technician's sign-in on a client station.
import { asNumber, asText } from '#/common/json';
import { readReply, refusesStation, type StationReply, stationFetch } from './stationApi';
import { getStationIdentity, setStationServerState } from './stationStore';
import { startTechnicianSession } from './technicianSession';

export type StepUpCode =
  | 'INVALID_CREDENTIALS'
  | 'SECOND_FACTOR_REQUIRED'
  | 'NOT_STATION_OWNER'
  | 'NO_PASSWORD_SET'
  | 'NOT_A_CLIENT_STATION'
  | 'LOCKED'
  | 'ACCOUNT_LOCKED'
  | 'RATE_LIMITED'
  | 'NETWORK'
  | 'UNKNOWN';

export class StepUpError extends Error {
  override readonly name = 'StepUpError';
  readonly code: StepUpCode;
  readonly retryAfterMinutes: number | undefined;

  constructor(code: StepUpCode, retryAfterMinutes?: number) {
    super(code);
    this.code = code;
    this.retryAfterMinutes = retryAfterMinutes;
  }
}

const BY_CODE: Record<string, StepUpCode | undefined> = {
  STEP_UP_INVALID_CREDENTIALS: 'INVALID_CREDENTIALS',
  STEP_UP_SECOND_FACTOR_REQUIRED: 'SECOND_FACTOR_REQUIRED',
  STEP_UP_NOT_STATION_OWNER: 'NOT_STATION_OWNER',
  STEP_UP_NO_PASSWORD_SET: 'NO_PASSWORD_SET',
  STEP_UP_LOCKED: 'LOCKED',
  NOT_A_CLIENT_STATION: 'NOT_A_CLIENT_STATION',
};

function refusal(response: StationReply, code: string, retryAfterMinutes?: number): StepUpError {
  const { status } = response;
  const named = BY_CODE[code];
  if (named) return new StepUpError(named, named === 'LOCKED' ? retryAfterMinutes : undefined);
  if (status === 403 && retryAfterMinutes !== undefined) {
    return new StepUpError('ACCOUNT_LOCKED', retryAfterMinutes);
  }
  if (status === 429) return new StepUpError('RATE_LIMITED');
  if (status !== 401) return new StepUpError('UNKNOWN');
  return new StepUpError(refusesStation(response) ? 'NOT_A_CLIENT_STATION' : 'NETWORK');
}

async function apiStepUp(
  email: string,
  password: string,
  code: string,
): Promise<{ accessToken: string; expiresIn: number }> {
  // Authenticators show it as "123 456".
  const digits = code.replace(/\s/g, '');
  const body = {
    email: email.trim(),
    ...(password && { password }),
    ...(digits && { code: digits }),
  };
  let response: StationReply;
  try {
    response = await stationFetch(
      '/auth/step-up',
      { method: 'POST', body: JSON.stringify(body) },
      // Whoever is turned down for what they typed is told so by a code.
      async (reply) =>
        reply.status === 401 && !BY_CODE[asText((await readReply(reply)).code) ?? ''],
    );
  } catch (error) {
    const noToken = error instanceof Error && error.message === 'NO_MACHINE_TOKEN';
    throw new StepUpError(noToken ? 'NOT_A_CLIENT_STATION' : 'NETWORK');
  }
  const reply = await readReply(response);
  if (!response.ok) {
    const minutes = asNumber(reply.retryAfterMinutes);
    const error = refusal(response, asText(reply.code) ?? '', minutes);
    if (error.code === 'NOT_A_CLIENT_STATION') setStationServerState('denied');
    throw error;
  }
  const accessToken = asText(reply.accessToken);
  const expiresIn = asNumber(reply.expiresIn);
  if (!accessToken || expiresIn === undefined) throw new StepUpError('UNKNOWN');
  return { accessToken, expiresIn };
}

/** Signs the technician in for as long as the service allows. Once `until` has ended, nobody is let in:
 * whoever asked may have walked away from the device. Gives whether the technician is in. */
export async function unlockTechnician(
  email: string,
  password: string,
  code: string,
  until?: AbortSignal,
): Promise<boolean> {
  const station = getStationIdentity();
  const { accessToken, expiresIn } = await apiStepUp(email, password, code);
  if (getStationIdentity() !== station) throw new StepUpError('NOT_A_CLIENT_STATION');
  if (until?.aborted) return false;
  startTechnicianSession(accessToken, expiresIn, email);
  return true;
}
