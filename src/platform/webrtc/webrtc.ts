// Real-time connections and the microphone, as the phone has them.
import {
  type MediaStream,
  type MediaStreamTrack,
  mediaDevices,
  RTCPeerConnection,
} from 'react-native-webrtc';
import type { PeerConfiguration, PeerConnectionOf } from './peerTypes';

export type { MediaStream, MediaStreamTrack };
export type PeerConnection = PeerConnectionOf<MediaStream>;

/** How many roads are looked for before an offer is made. */
export const ICE_CANDIDATE_POOL_SIZE = 10;

export function createPeerConnection(configuration: PeerConfiguration): PeerConnection {
  // The library rewrites the servers that it is given.
  const iceServers = configuration.iceServers.map((server) => ({ ...server }));
  return new RTCPeerConnection({ ...configuration, iceServers });
}

/** Asks for the microphone; fails when it is refused. */
export function captureMicrophone(): Promise<MediaStream> {
  return mediaDevices.getUserMedia({ audio: true, video: false });
}
