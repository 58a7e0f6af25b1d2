// One peer connection to the remote device, from its first offer to its end. Once closed it neither
// sends nor reports anything, whatever still arrives for it.
import { Timer } from '#/common/Timer';
import type {
  IceCandidate,
  IceServer,
  PeerConfiguration,
  TrackSender,
} from '#/platform/webrtc/peerTypes';
import {
  ICE_CANDIDATE_POOL_SIZE,
  type MediaStream,
  type PeerConnection,
} from '#/platform/webrtc/webrtc';
import { extractOfferedVideoCodecs, preferCodecInSdp } from './sdp';

interface PeerLinkOptions {
  iceServers: IceServer[];
  preferAv1: boolean;
  allowAudioSend: boolean;
  sendCandidate(candidate: IceCandidate): void;
  onState(state: string): void;
  onVideoTrack(stream: MediaStream): void;
  /** No road has been found, and servers are known by now that the last offer did not know. */
  onOfferOutdated(): void;
}

/** A direct road is found sooner. */
const DIRECT_ROAD_MS = 2000;

// The same at every change of the servers: a browser refuses another pool size later on.
const configured = (iceServers: IceServer[]): PeerConfiguration => ({
  iceServers,
  iceCandidatePoolSize: ICE_CANDIDATE_POOL_SIZE,
});

export class PeerLink {
  readonly connection: PeerConnection;
  /** Carries the viewer's microphone; null when no audio may be sent. */
  readonly audioSender: TrackSender | null;
  readonly #options: PeerLinkOptions;
  /** Candidates that were found before their offer left: the other side could not place them. */
  #early: IceCandidate[] | null = null;
  /** What the other side found out about its addresses before its answer could be applied. */
  readonly #pendingIceCandidates: IceCandidate[] = [];
  #lastLocalSdp: string | null = null;
  #lastRemoteSdp: string | null = null;
  #awaitsAnswer = false;
  #isClosed = false;
  /** Only the next offer looks for roads over servers that were told since the last. */
  #hasNewServers = false;
  #promisesPicture = false;
  readonly #directRoad = new Timer();

  constructor(
    create: (configuration: PeerConfiguration) => PeerConnection,
    options: PeerLinkOptions,
  ) {
    this.#options = options;
    this.connection = create(configured(options.iceServers));
    this.#listen();
    this.#addTransceiver('video', 'recvonly');
    if (options.allowAudioSend) {
      this.audioSender = this.#addTransceiver('audio', 'sendonly');
    } else {
      console.warn('[WebRTC] no audio is sent: the microphone mute is not confirmed');
      this.audioSender = null;
    }
  }

  get isUp(): boolean {
    return !this.#isClosed && this.connection.connectionState === 'connected';
  }

  get awaitsAnswer(): boolean {
    return this.#awaitsAnswer;
  }

  get wasAnswered(): boolean {
    return this.#lastRemoteSdp !== null;
  }

  /** A phone's answer brings a track for its picture; a computer sends frames on a channel. */
  get promisesPicture(): boolean {
    return this.#promisesPicture;
  }

  get localSdp(): string | null {
    return this.connection.localDescription?.sdp || this.#lastLocalSdp;
  }

  get remoteSdp(): string | null {
    return this.connection.remoteDescription?.sdp || this.#lastRemoteSdp;
  }

  /** Makes an offer and hands it to `send`, unless the connection was closed meanwhile. */
  async offer(send: (sdp: string) => void, iceRestart = false): Promise<void> {
    this.#early ??= [];
    try {
      const offer = await this.connection.createOffer(iceRestart ? { iceRestart } : undefined);
      const sdp = this.#mungeOfferForAv1(offer.sdp ?? '');
      await this.connection.setLocalDescription({ type: 'offer', sdp });
      if (this.#isClosed) return;
      this.#hasNewServers = false;
      this.#lastLocalSdp = sdp;
      this.#awaitsAnswer = true;
      send(sdp);
    } catch (error) {
      if (this.#isClosed) return;
      throw error;
    }
    const early = this.#early;
    this.#early = null;
    for (const candidate of early) this.#options.sendCandidate(candidate);
  }

  /** Applies the other side's answer, and the candidates that came ahead of it. */
  async answer(sdp: string): Promise<void> {
    try {
      if (!this.#awaitsAnswer) throw new Error('no offer waits for it');
      await this.connection.setRemoteDescription({ type: 'answer', sdp });
    } catch (error) {
      if (!this.#isClosed) console.warn('[WebRTC] answer dropped:', error);
      return;
    }
    this.#lastRemoteSdp = sdp;
    this.#awaitsAnswer = false;
    this.#waitForRoad();
    for (const candidate of this.#pendingIceCandidates.splice(0))
      await this.addCandidate(candidate);
  }

  async addCandidate(candidate: IceCandidate): Promise<void> {
    if (this.#isClosed) return;
    // Before the answer to the latest offer, a candidate has nothing to belong to.
    if (!this.wasAnswered || this.#awaitsAnswer) {
      this.#pendingIceCandidates.push(candidate);
      return;
    }
    try {
      await this.connection.addIceCandidate(candidate);
    } catch (error) {
      if (!this.#isClosed) console.warn('[WebRTC] candidate dropped:', error);
    }
  }

  useServers(iceServers: IceServer[]): void {
    this.connection.setConfiguration(configured(iceServers));
    this.#hasNewServers = true;
    this.#waitForRoad();
  }

  close(): void {
    this.#isClosed = true;
    this.#directRoad.stop();
    this.connection.close();
  }

  #waitForRoad(): void {
    if (!this.#hasNewServers || !this.wasAnswered) return;
    this.#directRoad.start(DIRECT_ROAD_MS, () => {
      // On a slow line both ends may have met and still be agreeing on their keys.
      const hasRoad = ['connected', 'completed'].includes(this.connection.iceConnectionState);
      if (this.#hasNewServers && !hasRoad) this.#options.onOfferOutdated();
    });
  }

  #listen(): void {
    const { connection } = this;
    connection.addEventListener('icecandidate', ({ candidate }) => {
      if (!candidate || this.#isClosed) return;
      if (this.#early) this.#early.push(candidate.toJSON());
      else this.#options.sendCandidate(candidate.toJSON());
    });
    connection.addEventListener('connectionstatechange', () => {
      if (this.#isClosed) return;
      console.info('[WebRTC] peer connection:', connection.connectionState);
      this.#options.onState(connection.connectionState);
    });
    connection.addEventListener('track', ({ track, streams: [stream] }) => {
      if (track?.kind !== 'video' || this.#isClosed) return;
      this.#promisesPicture = true;
      if (stream) this.#options.onVideoTrack(stream);
    });
  }

  #addTransceiver(kind: 'audio' | 'video', direction: 'recvonly' | 'sendonly'): TrackSender | null {
    try {
      return this.connection.addTransceiver(kind, { direction }).sender;
    } catch (error) {
      console.warn(`[WebRTC] no ${kind} line:`, error);
      return null;
    }
  }

  #mungeOfferForAv1(sdp: string): string {
    const offersAv1 = extractOfferedVideoCodecs(sdp).some((name) => name.toUpperCase() === 'AV1');
    return this.#options.preferAv1 && offersAv1 ? preferCodecInSdp(sdp, 'AV1') : sdp;
  }
}
