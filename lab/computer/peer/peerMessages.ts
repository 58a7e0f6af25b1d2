// What the computer and the process of one peer connection say to each other.

/** A picture in I420. */
export type Picture = { width: number; height: number; data: Uint8Array };

export type ToPeer =
  | { name: 'offer'; sdp: string; withTrack: boolean }
  | { name: 'candidate'; candidate: RTCIceCandidateInit }
  | { name: 'send'; label: string; message: string | Uint8Array }
  | { name: 'picture'; picture: Picture }
  | { name: 'closeChannel'; label: string }
  | { name: 'close' };

export type FromPeer =
  /** Each offer gets one of these two, in order. */
  | { name: 'answer'; sdp: string }
  | { name: 'noAnswer'; reason: string }
  | { name: 'candidate'; candidate: RTCIceCandidateInit }
  | { name: 'state'; state: RTCPeerConnectionState }
  | { name: 'opened' | 'closed'; label: string }
  | { name: 'received'; label: string; message: string | Uint8Array }
  /** How many of the bytes that were given for a channel, from its start, wait no longer. */
  | { name: 'left'; label: string; bytes: number }
  | { name: 'loudness'; loudness: number };
