// One media line of a peer connection below the WebRTC library's JavaScript: its sender and receiver.
import { newTag } from './bridge';
import type { NativeTrack } from './nativeCapture';

export type Kind = 'audio' | 'video';
export type Direction = 'sendrecv' | 'sendonly' | 'recvonly' | 'inactive';

type Encoding = { active: boolean; maxBitrate?: number; maxFramerate?: number };
export type SenderParameters = { encodings: Encoding[]; degradationPreference?: string };

export const sends = (direction: Direction) => direction.startsWith('send');
export const receives = (direction: Direction) => direction.includes('recv');

export function directionOf(send: boolean, receive: boolean): Direction {
  if (send) return receive ? 'sendrecv' : 'sendonly';
  return receive ? 'recvonly' : 'inactive';
}

export class NativeLine {
  readonly senderId = newTag('sender');
  /** Also its track's. The far end chooses it, and may choose one for two lines. */
  receiverId = newTag('receiver');
  mid: string | null = null;
  /** What the far end last said of this line. */
  farDirection: Direction | null = null;
  track: NativeTrack | null = null;
  /** Whether what arrives is played. A phone does so until it is told otherwise. */
  isPlayed = true;
  parameters: SenderParameters = { encodings: [{ active: true }] };
  /** While set, new parameters are ignored without a word, as an encoder may. */
  refusesParameters = false;
  #hadTrack = false;

  constructor(
    readonly peerConnectionId: number,
    readonly kind: Kind,
    public direction: Direction,
  ) {}

  /** Whether the far end gets sound or a picture now. */
  get isSending(): boolean {
    const isWanted = this.farDirection !== null && receives(this.farDirection);
    if (!isWanted || !sends(this.direction) || !this.parameters.encodings[0]?.active) return false;
    // Sound comes from the phone's microphone, not from the track, which can only mute it.
    if (this.kind === 'audio' && !this.#hadTrack) return true;
    return this.track?.isLive === true;
  }

  setTrack(track: NativeTrack | null): void {
    this.track = track;
    this.#hadTrack ||= track !== null;
  }

  setParameters({ encodings, degradationPreference }: SenderParameters): void {
    if (encodings.length !== this.parameters.encodings.length) {
      throw new Error('The number of encodings has changed');
    }
    if (this.refusesParameters) return;
    const whole = (value?: number) => (value === undefined ? value : Math.trunc(value));
    this.parameters = {
      degradationPreference: degradationPreference ?? this.parameters.degradationPreference,
      encodings: encodings.map((encoding) => ({
        ...encoding,
        maxBitrate: whole(encoding.maxBitrate),
        maxFramerate: whole(encoding.maxFramerate),
      })),
    };
  }

  describeParameters() {
    const rtcp = { cname: '', reducedSize: true };
    return { transactionId: '', codecs: [], headerExtensions: [], rtcp, ...this.parameters };
  }

  describe() {
    const { peerConnectionId, kind, mid, direction } = this;
    const both = { peerConnectionId, rtpParameters: this.describeParameters() };
    const track = { peerConnectionId, kind, enabled: true, remote: true, readyState: 'live' };
    return {
      peerConnectionId,
      mid,
      direction,
      isStopped: false,
      sender: { ...both, id: this.senderId },
      receiver: { ...both, id: this.receiverId, track: { ...track, id: this.receiverId } },
    };
  }
}
