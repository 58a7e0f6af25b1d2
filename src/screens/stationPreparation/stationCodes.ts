// The account's side of client stations: the codes with which devices enrol, and the end of an
// enrolment. Every call fails with `ClientStationCodeError` only.
import { ApiError } from '#/api/ApiError';
import { apiFetch } from '#/api/apiClient';
import { asId, asObject, asRecords, asText, type JsonObject } from '#/common/json';

export type ClientStationCode = {
  id: string;
  /** Told once, when the code is made. */
  code: string | null;
  label: string | null;
  expiresAt: string;
};

export type CodeErrorCode =
  'NOT_AUTHENTICATED' | 'TOO_MANY_CODES' | 'ORG_FORBIDDEN' | 'NOT_FOUND' | 'NETWORK' | 'UNKNOWN';

class ClientStationCodeError extends Error {
  override readonly name = 'ClientStationCodeError';
  readonly code: CodeErrorCode;

  constructor(code: CodeErrorCode) {
    super(code);
    this.code = code;
  }
}

export const LABEL_MAX_LENGTH = 100;

const CODES = '/machines/client-station/codes';

function codeOf({ status, code }: ApiError): CodeErrorCode {
  if (status === 401) return 'NOT_AUTHENTICATED';
  if (code === 'CLIENT_STATION_TOO_MANY_ACTIVE_CODES') return 'TOO_MANY_CODES';
  if (status === 403) return 'ORG_FORBIDDEN';
  return status === 404 ? 'NOT_FOUND' : 'UNKNOWN';
}

export function toClientStationCodeError(error: unknown): ClientStationCodeError {
  if (error instanceof ClientStationCodeError) return error;
  return new ClientStationCodeError(error instanceof ApiError ? codeOf(error) : 'NETWORK');
}

function call(path: string, options?: RequestInit): Promise<unknown> {
  return apiFetch(path, options).catch((error: unknown) => {
    throw toClientStationCodeError(error);
  });
}

function stationCode(record: JsonObject, id: string): ClientStationCode {
  return {
    id,
    code: asText(record.code) || null,
    label: asText(record.label) || null,
    expiresAt: asText(record.expiresAt) ?? '',
  };
}

/** Without an organisation, the station will be the account's own. */
export async function createClientStationCode(
  label: string,
  organizationId: string,
): Promise<ClientStationCode> {
  const body = JSON.stringify({
    label: label.trim().slice(0, LABEL_MAX_LENGTH) || undefined,
    organizationId: organizationId || undefined,
  });
  const reply = asObject(await call(CODES, { method: 'POST', body })) ?? {};
  const made = stationCode(reply, asId(reply.id) ?? '');
  if (!made.code) throw new ClientStationCodeError('UNKNOWN');
  return made;
}

/** The codes that have not been used yet. */
export async function listClientStationCodes(): Promise<ClientStationCode[]> {
  return asRecords(await call(CODES), stationCode) ?? [];
}

export async function revokeClientStationCode(id: string): Promise<void> {
  await call(`${CODES}/${encodeURIComponent(id)}`, { method: 'DELETE' });
}

/** Makes a client station of the account an ordinary machine again. */
export async function removeClientStationMode(machineId: string): Promise<void> {
  await call(`/machines/${encodeURIComponent(machineId)}/client-station`, { method: 'DELETE' });
}
