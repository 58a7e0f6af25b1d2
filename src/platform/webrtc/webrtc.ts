// Real-time connections and the microphone, as the phone has them.
import {
  MediaStream,
  type MediaStreamTrack,
  mediaDevices,
  RTCPeerConnection,
} from 'react-native-webrtc';
import { holdMicrophone } from '../sound/trackMute';
import { mendConnection } from './mendConnection';
import type { AnsweringConnectionOf, PeerConfiguration, PeerConnectionOf } from './peerTypes';

export type { MediaStream, MediaStreamTrack };
export type PeerConnection = PeerConnectionOf<MediaStream>;
export type AnsweringConnection = AnsweringConnectionOf<MediaStream, MediaStreamTrack>;

/** How many roads are looked for before an offer is made. */
export const ICE_CANDIDATE_POOL_SIZE = 10;

export function createPeerConnection(
  configuration: PeerConfiguration,
): PeerConnection & AnsweringConnection {
  // The library rewrites the servers that it is given.
  const iceServers = configuration.iceServers.map((server) => ({ ...server }));
  return mendConnection(new RTCPeerConnection({ ...configuration, iceServers }));
}

/** Asks for the microphone, which then obeys the app's mute; fails when it is refused. */
export async function captureMicrophone(): Promise<MediaStream> {
  const stream = await mediaDevices.getUserMedia({ audio: true, video: false });
  const tracks = stream.getAudioTracks();
  holdMicrophone(tracks);
  for (const track of tracks) {
    // The library's own `stop` only silences a track: the phone would go on holding it.
    const silence = track.stop.bind(track);
    track.stop = () => {
      silence();
      stream.release();
    };
  }
  return stream;
}

/** Makes the other end's voice heard until `stop`. The phone plays every arriving track by itself. */
export function playRemoteTrack(track: MediaStreamTrack, cameWith: MediaStream | undefined) {
  const stream = cameWith ?? new MediaStream([track]);
  return { stream, stop: () => void (stream === cameWith || stream.release(false)) };
}
