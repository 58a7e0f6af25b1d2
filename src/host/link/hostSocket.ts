// The host's connection to the signalling server, and what it says there.
import { io } from 'socket.io-client';
import type { IceCandidate } from '#/platform/webrtc/peerTypes';
import type { SignallingSocket, SocketAuth } from '#/webrtc/signalling/socket';

export interface HostSocket extends SignallingSocket {
  /** The library's manager, which opens the transport and makes the attempts to come back. */
  readonly io: {
    /** The transport. While the library tells of a failed attempt, it still says "opening". */
    readonly engine: { readonly readyState: string };
    on(
      event: 'reconnect_attempt' | 'reconnect' | 'ping',
      listener: (attempt?: number) => void,
    ): unknown;
  };
}

type HostSignals = {
  'client:register': {
    clientId: string;
    platform: 'android';
    agent: string;
    caps: readonly string[];
  };
  'host:controlled': { active: boolean };
  /** `hostId` is the account that asked, `clientId` this phone. */
  'connection:response': {
    accepted: boolean;
    hostId: string | undefined;
    clientId: string;
    viewerId: string;
    reason?: 'declined' | 'timeout';
  };
  'capture:reauth': { viewerId: string; pending: boolean; reason?: 'not_validated' | 'failed' };
  /** Here `hostId` is the viewer. */
  'sdp:answer': { sdp: string; hostId: string };
  'ice:candidate': { candidate: IceCandidate; targetId: string };
};

export type Emit = <Event extends keyof HostSignals>(
  event: Event,
  payload: HostSignals[Event],
) => void;

export function openHostSocket(address: string, auth: SocketAuth): HostSocket {
  return io(`${address}/signaling`, {
    auth,
    transports: ['websocket'],
    forceNew: true,
    reconnectionDelay: 1000,
    reconnectionDelayMax: 5000,
    timeout: 20_000,
  });
}
