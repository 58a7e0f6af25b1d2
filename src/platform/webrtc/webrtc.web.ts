// Real-time connections and the microphone, as a browser has them.
import { holdMicrophone } from '../sound/trackMute';

import type { AnsweringConnectionOf, PeerConfiguration, PeerConnectionOf } from './peerTypes';

type Stream = MediaStream;
type Track = MediaStreamTrack;

export type { Stream as MediaStream, Track as MediaStreamTrack };
export type PeerConnection = PeerConnectionOf<Stream>;
export type AnsweringConnection = AnsweringConnectionOf<Stream, Track>;

/** None is looked for before an offer is made: Chromium hides local addresses behind names, and the
 * names that it finds ahead of time reach the other end damaged. Many connections then never come up. */
export const ICE_CANDIDATE_POOL_SIZE = 0;

export function createPeerConnection(
  configuration: PeerConfiguration,
): PeerConnection & AnsweringConnection {
  return new RTCPeerConnection(configuration);
}

/** Asks for the microphone, which then obeys the app's mute; fails when it is refused. */
export async function captureMicrophone(): Promise<Stream> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true, video: false });
  holdMicrophone(stream.getAudioTracks());
  return stream;
}

/** Makes the other end's voice heard until `stop`. A browser plays only what it is told to. */
export function playRemoteTrack(track: Track, cameWith: Stream | undefined) {
  const stream = cameWith ?? new MediaStream([track]);
  const player = new Audio();
  player.srcObject = stream;
  player.play().catch(() => undefined);
  return {
    stream,
    stop() {
      player.srcObject = null;
    },
  };
}
