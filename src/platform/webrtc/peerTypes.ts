// The part of WebRTC that this app uses, as both platforms have it. `Stream` is the platform's own
// video stream, for only its views can show it.

export type IceServer = { urls: string | string[]; username?: string; credential?: string };

export type PeerConfiguration = { iceServers: IceServer[]; iceCandidatePoolSize: number };

export type SessionDescription = { type: 'offer' | 'answer'; sdp: string };

/** An ICE candidate as it travels between the two ends. */
export type IceCandidate = {
  candidate: string;
  sdpMid?: string | null;
  sdpMLineIndex?: number | null;
  usernameFragment?: string | null;
};

export type DataChannelOptions = { ordered: boolean; maxRetransmits?: number };

export interface DataChannel {
  readonly label: string;
  readonly readyState: string;
  readonly bufferedAmount: number;
  /** How many bytes the other end takes in one message, where the platform tells. */
  readonly longestMessage?: number;
  bufferedAmountLowThreshold: number;
  binaryType: string;
  send(data: string): void;
  send(data: ArrayBuffer): void;
  close(): void;
  addEventListener(type: 'message', listener: (event: { data: unknown }) => void): void;
  addEventListener(
    type: 'open' | 'close' | 'error' | 'bufferedamountlow',
    listener: () => void,
  ): void;
  removeEventListener(type: 'bufferedamountlow', listener: () => void): void;
}

interface AudioTrack {
  enabled: boolean;
  stop(): void;
}

export interface AudioCapture {
  getTracks(): AudioTrack[];
  getAudioTracks(): AudioTrack[];
}

export interface TrackSender {
  replaceTrack(track: AudioTrack | null): Promise<void>;
}

export interface PeerConnectionOf<Stream> {
  readonly connectionState: string;
  readonly iceConnectionState: string;
  readonly localDescription: { readonly sdp: string } | null;
  readonly remoteDescription: { readonly sdp: string } | null;
  createOffer(options?: { iceRestart: boolean }): Promise<{ sdp?: string }>;
  setLocalDescription(description: SessionDescription): Promise<void>;
  setRemoteDescription(description: SessionDescription): Promise<void>;
  addIceCandidate(candidate: IceCandidate): Promise<void>;
  addTransceiver(
    kind: 'audio' | 'video',
    options: { direction: 'recvonly' | 'sendonly' },
  ): { readonly sender: TrackSender };
  createDataChannel(label: string, options: DataChannelOptions): DataChannel;
  setConfiguration(configuration: PeerConfiguration): void;
  getStats(): Promise<{ forEach(visit: (entry: unknown) => void): void }>;
  close(): void;
  addEventListener(
    type: 'icecandidate',
    listener: (event: { candidate: { toJSON(): IceCandidate } | null }) => void,
  ): void;
  addEventListener(type: 'connectionstatechange', listener: () => void): void;
  addEventListener(
    type: 'track',
    listener: (event: {
      track: { readonly kind: string } | null;
      streams: readonly Stream[];
    }) => void,
  ): void;
}

/** What a sender may spend: `maxBitrate` in bits a second. Only the object that the sender gave,
 * changed in place, is taken back. */
type SendParameters = {
  encodings: { maxBitrate?: number | null; maxFramerate?: number | null }[];
  degradationPreference?: string | null;
};

export interface VideoSenderOf<Track> {
  readonly track: Track | null;
  replaceTrack(track: Track | null): Promise<void>;
  getParameters(): SendParameters;
  setParameters(parameters: SendParameters): Promise<void>;
}

/** The end of a connection that answers an offer and is handed its channels. */
export interface AnsweringConnectionOf<Stream, Track>
  extends Omit<PeerConnectionOf<Stream>, 'addEventListener'> {
  createAnswer(): Promise<{ sdp?: string }>;
  addTrack(track: Track, stream: Stream): VideoSenderOf<Track>;
  addEventListener(
    type: 'icecandidate',
    listener: (event: { candidate: { toJSON(): IceCandidate } | null }) => void,
  ): void;
  addEventListener(type: 'connectionstatechange', listener: () => void): void;
  addEventListener(
    type: 'track',
    listener: (event: { track: Track | null; streams: readonly Stream[] }) => void,
  ): void;
  addEventListener(type: 'datachannel', listener: (event: { channel: DataChannel }) => void): void;
}
