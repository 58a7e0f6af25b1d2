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
} from '#/api/iceServers';
import { isRegisteredToAnotherAccount } from '#/api/machines';
import { IS_TABLET } from '#/build/deviceClass';
import { API_URL, SIGNALING_URL } from '#/build/endpoints';
import type { IceServer } from '#/platform/webrtc/peerTypes';
import { TurnRefresh } from '#/webrtc/peer/TurnRefresh';
import type { MultiViewerMobileHost } from '../engine/MultiViewerMobileHost';
import type { RunContext } from '../engine/RunContext';
import {
  getHostAccessToken,
  jetonSignalingHote,
  registerHostDevice,
  renewHostToken,
} from '../ground/hostAccount';
import { HOST_AGENT, HOST_CAPS } from '../link/hostAgent';

export type GuestHosting = Pick<GuestSession, 'clientId' | 'hostToken'> & {
  /** After that the code lets nobody in. */
  endsAt: number;
  /** By which that is told: a helper may set this phone's own right. */
  clock: () => number;
};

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
  /** Puts the phone into the account's list of machines. */
  enlist: (run: RunContext, clientId: string) => void;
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
      enlist() {},
      settle(run, _clientId, iceServers) {
        if (hasRelay(iceServers)) return;
        const use = (servers: IceServer[]) => {
          run.host.setIceServers(servers);
          relay.stop();
        };
        const ask = () => fetchGuestTurnIceServersStrict(guest.hostToken);
        const relay = new TurnRefresh(false, use, ask);
        follow(relay, run);
      },
    };
  }
  const enlist: HostIdentity['enlist'] = (run, clientId) => {
    // Another ID may be stored, and the account would list this phone twice.
    if (!isClientIdProvisional()) void register(run, clientId, deviceName?.trim());
  };
  return {
    clientId: getStableClientId,
    iceServers: () => fetchTurnIceServers(API_URL, getHostAccessToken()),
    connect: (host) => host.connect(SIGNALING_URL, jetonSignalingHote(accessToken)),
    enlist,
    settle(run, clientId, iceServers) {
      const use = (servers: IceServer[]) => run.host.setIceServers(servers);
      follow(new TurnRefresh(hasRelay(iceServers), use, askForRelay), run);
      enlist(run, clientId);
    },
  };
}

/** A refused token is renewed, whatever the phone's clock says of it. */
async function askForRelay(): Promise<IceServer[]> {
  const ask = async () => fetchTurnIceServersStrict(API_URL, await getHostAccessToken());
  try {
    return await ask();
  } catch (error) {
    const isRefused = error instanceof Error && error.message === 'HTTP 401';
    if (!isRefused || (await renewHostToken()) !== 'fresh') throw error;
    return ask();
  }
}

/** Starts a refresh that lives as long as its run, also while all timers stand still. */
function follow(refresh: TurnRefresh, { host, life }: RunContext): void {
  life.addEventListener('abort', () => refresh.stop());
  host.onHeartbeat((now) => refresh.catchUp(now));
  refresh.start();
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
    run.publish({ registeredElsewhere: false });
  } catch (error) {
    console.warn('[HOST] machine registration failed:', errorForLog(error));
    if (isRegisteredToAnotherAccount(error)) run.publish({ registeredElsewhere: true });
  }
}
