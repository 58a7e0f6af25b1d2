// Which account a run belongs to, if any, and its tokens. Whether the phone is a client station is
// asked anew at every call.
import type { RenewResult } from '#/api/ApiError';
import { getFreshApiToken, renewApiToken } from '#/api/apiClient';
import { type HostDeviceRegistration, registerThisDevice } from '#/api/machines';
import { jwtSub } from '#/api/tokenPayload';
import {
  getStationMachineToken,
  registerStationHost,
  renewStationToken,
} from '#/station/stationApi';
import { getStationIdentity, isClientStationMode } from '#/station/stationStore';

/** On a client station, auto-accept is for the station's owner alone. */
export type AutoAcceptRestriction =
  { ownerOnly: false } | { ownerOnly: true; ownerUserId: string | null };

export const NO_RESTRICTION: AutoAcceptRestriction = { ownerOnly: false };

export type HostAccountBinding =
  { kind: 'guest' } | { kind: 'station' } | { kind: 'account'; ownerSub: string | null };

type AppSession = { accessToken: string | null; stationMode: boolean };

const ownerOf = (token: string | null): string | null => token && jwtSub(token);

export function bindHostAccount(session: AppSession & { guest: boolean }): HostAccountBinding {
  if (session.guest) return { kind: 'guest' };
  if (session.stationMode) return { kind: 'station' };
  return { kind: 'account', ownerSub: ownerOf(session.accessToken) };
}

/** Whether a sharing run may go on in the app's present session. */
export function hostAccountDecision(
  binding: HostAccountBinding,
  { accessToken, stationMode }: AppSession,
): 'keep' | 'stop' {
  switch (binding.kind) {
    case 'guest':
      return 'keep';
    case 'station':
      return stationMode ? 'keep' : 'stop';
    case 'account': {
      const isOwner = binding.ownerSub !== null && ownerOf(accessToken) === binding.ownerSub;
      return isOwner && !stationMode ? 'keep' : 'stop';
    }
  }
}

/** Gives the token for each attempt to connect, and never that of another account. */
export function jetonSignalingHote(accessToken: string | null): () => Promise<string | null> {
  const ownerSub = ownerOf(accessToken);
  return async () => {
    if (isClientStationMode()) return getStationMachineToken();
    if (ownerSub === null) return null;
    const token = await getFreshApiToken();
    return ownerOf(token) === ownerSub ? token : null;
  };
}

export function getHostAccessToken(): Promise<string | null> {
  return isClientStationMode() ? getStationMachineToken() : getFreshApiToken();
}

export function renewHostToken(): Promise<RenewResult> {
  return isClientStationMode() ? renewStationToken() : renewApiToken();
}

/** A client station keeps the name and the ID under which it was enrolled. */
export function registerHostDevice(registration: HostDeviceRegistration): Promise<void> {
  if (!isClientStationMode()) return registerThisDevice(registration);
  const { name: _, clientId, ...device } = registration;
  return registerStationHost({ clientId: getStationIdentity()?.clientId ?? clientId, ...device });
}

export function getAutoAcceptRestriction(): AutoAcceptRestriction {
  if (!isClientStationMode()) return NO_RESTRICTION;
  return { ownerOnly: true, ownerUserId: getStationIdentity()?.ownerUserId ?? null };
}
