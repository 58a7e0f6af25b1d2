// In whose name a run hosts: a guest session's, or this device's own, under an account or as a station.
import { errorForLog } from '#/api/ApiError';
import { getStableClientId, isClientIdProvisional } from '#/api/clientId';
import type { GuestSession } from '#/api/guests';
import {
  fetchGuestTurnIceServers,
  fetchGuestTurnIceServersStrict,
  fetchTurnIceServers,
  fetchTurnIceServersStrict,
  hasRelay,
  TURN_REFRESH_INTERVAL_MS,
} from '#/api/iceServers';
import { isRegisteredToAnotherAccount } from '#/api/machines';
import { IS_TABLET } from '#/build/deviceClass';
import { API_URL, SIGNALING_URL } from '#/build/endpoints';
import type { IceServer } from '#/platform/webrtc/peerTypes';
import { HOST_AGENT, HOST_CAPS } from '../link/hostAgent';
import type { MultiViewerMobileHost } from '../MultiViewerMobileHost';
import { getHostAccessToken, jetonSignalingHote, registerHostDevice } from './hostAccount';
import type { RunContext } from './RunContext';

export type GuestHosting = Pick<GuestSession, 'clientId' | 'hostToken'>;

export type HostSettings = {
  /** The account's; null on a client station, which speaks for itself. */
  accessToken: string | null;
  stationMode: boolean;
  guest: GuestHosting | undefined;
  autoAccept: boolean;
  imeAutoSwitch: boolean;
};

type HostIdentity = {
  clientId: () => Promise<string>;
  /** Never fails. */
  iceServers: () => Promise<IceServer[]>;
  connect: (host: MultiViewerMobileHost) => Promise<void>;
  /** What is left to do once the phone can be reached. */
  settle: (run: RunContext, clientId: string, iceServers: IceServer[]) => void;
};

export function hostIdentity(settings: HostSettings, deviceName: string | undefined): HostIdentity {
  const { guest, accessToken } = settings;
  if (guest) {
    return {
      clientId: async () => guest.clientId,
      iceServers: () => fetchGuestTurnIceServers(guest.hostToken),
      connect: (host) => host.connect(SIGNALING_URL, guest.hostToken, { staticToken: true }),
      settle(run, _clientId, iceServers) {
        const ask = () => fetchGuestTurnIceServersStrict(guest.hostToken);
        if (!hasRelay(iceServers)) void renewRelay(run, ask);
      },
    };
  }
  return {
    clientId: getStableClientId,
    iceServers: () => fetchTurnIceServers(API_URL, getHostAccessToken()),
    connect: (host) => host.connect(SIGNALING_URL, jetonSignalingHote(accessToken)),
    settle(run, clientId, iceServers) {
      if (!hasRelay(iceServers)) void renewRelay(run, askForRelay);
      keepRelayFresh(run);
      // Another ID may be stored, and the account would list this phone twice.
      if (!isClientIdProvisional()) void register(run, clientId, deviceName?.trim());
    },
  };
}

async function askForRelay(): Promise<IceServer[] | null> {
  const token = await getHostAccessToken();
  return token ? fetchTurnIceServersStrict(API_URL, token) : null;
}

/** Never fails: without an answer the servers stay as they are. */
async function renewRelay(
  { host, life }: RunContext,
  ask: () => Promise<IceServer[] | null>,
): Promise<void> {
  const iceServers = await ask().catch(() => null);
  if (iceServers && !life.aborted) host.setIceServers(iceServers);
}

function keepRelayFresh(run: RunContext): void {
  const { host, life } = run;
  // By the heartbeat, for a timer would stand still while the phone waits in the background.
  let askedAt = Date.now();
  host.onHeartbeat((now) => {
    if (life.aborted || Math.abs(now - askedAt) < TURN_REFRESH_INTERVAL_MS) return;
    askedAt = now;
    void renewRelay(run, askForRelay);
  });
}

async function register(run: RunContext, clientId: string, name: string | undefined) {
  try {
    await registerHostDevice({
      clientId,
      platform: 'android',
      deviceType: IS_TABLET ? 'tablet' : 'phone',
      ...(name && { name }),
      agentCaps: [...HOST_CAPS],
      agent: HOST_AGENT,
    });
  } catch (error) {
    console.warn('[HOST] machine registration failed:', errorForLog(error));
    if (isRegisteredToAnotherAccount(error)) run.publish({ registeredElsewhere: true });
  }
}
