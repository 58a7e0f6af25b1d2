// This device as an enrolled client station: who it is, the token with which it speaks for itself,
// and what the service last said of it.
import { useSyncExternalStore } from 'react';
import { deleteAccountTokens } from '#/api/accountTokens';
import { jwtSub } from '#/api/tokenPayload';
import { asObject, asText, parseJson } from '#/common/json';
import { Store } from '#/common/Store';
import { TaskChain } from '#/common/TaskChain';
import { deleteSecure, readSecure, writeSecure } from '#/platform/storage/secureStorage';

const STATION_IDENTITY_KEY = 'zqr_cs_identity';
const STATION_TOKEN_KEY = 'zqr_cs_machine_token';
export const STATION_SECRET_KEY = 'zqr_cs_machine_secret';

export type StationIdentity = {
  machineId: string;
  clientId: string;
  /** The user who owns the station. */
  ownerUserId: string | null;
  enrolledAt: string;
};

type StationServerState = 'unknown' | 'denied' | 'confirmed';

type StationSnapshot = {
  load: 'loading' | 'absent' | 'present';
  /** Null also when an identity is stored that can't be understood. */
  identity: StationIdentity | null;
  server: StationServerState;
};

const ABSENT: StationSnapshot = { load: 'absent', identity: null, server: 'unknown' };

const station = new Store<StationSnapshot>({ load: 'loading', identity: null, server: 'unknown' });
const turns = new TaskChain();
let machineToken: string | null = null;
let loaded: Promise<StationSnapshot> | null = null;

function publish(snapshot: StationSnapshot): StationSnapshot {
  station.set({ ...snapshot });
  return station.get();
}

/** Reads the stored identity, once a run. One that can't be read counts as absent until the next call. */
export function loadStation(): Promise<StationSnapshot> {
  loaded ??= turns.run(readStation);
  return loaded;
}

async function readStation(): Promise<StationSnapshot> {
  const read = async () =>
    [await readSecure(STATION_IDENTITY_KEY), await readSecure(STATION_TOKEN_KEY)] as const;
  const [text, token] = await read()
    .catch(read)
    .catch(() => {
      loaded = null;
      return [null, null] as const;
    });
  if (!text) return publish(ABSENT);
  const identity = parseIdentity(text);
  machineToken = identity && token;
  return publish({ load: 'present', identity, server: identity ? 'unknown' : 'denied' });
}

function parseIdentity(text: string): StationIdentity | null {
  const stored = asObject(parseJson(text)) ?? {};
  const machineId = asText(stored.machineId);
  const clientId = asText(stored.clientId);
  if (machineId === undefined || clientId === undefined) return null;
  return {
    machineId,
    clientId,
    ownerUserId: asText(stored.ownerUserId) ?? null,
    enrolledAt: asText(stored.enrolledAt) ?? '',
  };
}

export const getStationSnapshot = station.get;

export function useStation(): StationSnapshot {
  return useSyncExternalStore(station.subscribe, getStationSnapshot);
}

export function isClientStationMode(): boolean {
  return station.get().load === 'present';
}

export function getStationIdentity(): StationIdentity | null {
  return station.get().identity;
}

export function getStoredMachineToken(): string | null {
  return machineToken;
}

/** A late answer says nothing once the station is gone. */
export function setStationServerState(server: StationServerState): void {
  const now = station.get();
  if (now.load === 'present' && now.server !== server) publish({ ...now, server });
}

/** Makes this device a client station. No account stays signed in on one. */
export async function saveStation(
  base: Pick<StationIdentity, 'machineId' | 'clientId'>,
  token: string,
  secret: string,
  enrolledAt: number = Date.now(),
): Promise<StationIdentity> {
  await deleteAccountTokens();
  const identity: StationIdentity = {
    machineId: base.machineId,
    clientId: base.clientId,
    ownerUserId: jwtSub(token),
    enrolledAt: new Date(enrolledAt).toISOString(),
  };
  await turns.run(async () => {
    await writeSecure(STATION_SECRET_KEY, secret);
    await writeSecure(STATION_TOKEN_KEY, token);
    await writeSecure(STATION_IDENTITY_KEY, JSON.stringify(identity));
  });
  machineToken = token;
  loaded = Promise.resolve(publish({ load: 'present', identity, server: 'unknown' }));
  return identity;
}

/** Keeps a renewed token for this run, and for the next ones when it can be stored. */
export async function setStationMachineToken(token: string): Promise<void> {
  machineToken = token;
  await turns.run(() => writeSecure(STATION_TOKEN_KEY, token)).catch(() => undefined);
}

/** The secret that renews the machine token, or null when there is none. A failed read is a failure:
 * it says nothing of the enrolment. */
export function readStationSecret(): Promise<string | null> {
  return turns.run(() => readSecure(STATION_SECRET_KEY));
}

export async function clearStation(): Promise<void> {
  machineToken = null;
  await turns.run(async () => {
    for (const key of [STATION_IDENTITY_KEY, STATION_TOKEN_KEY, STATION_SECRET_KEY]) {
      await deleteSecure(key).catch(() => undefined);
    }
  });
  loaded = Promise.resolve(publish(ABSENT));
}
