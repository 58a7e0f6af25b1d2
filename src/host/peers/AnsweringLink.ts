// The peer connection to one viewer, from its offer to its end. The phone never offers, and never tries
// to mend a connection: a viewer that has lost it asks anew. Once closed it reports nothing more.
import type { DataChannel, IceCandidate } from '#/platform/webrtc/peerTypes';
import {
  type AnsweringConnection,
  type MediaStream,
  playRemoteTrack,
} from '#/platform/webrtc/webrtc';
import { safetyCodeFromSdps } from '#/webrtc/safetyCode';
import type { QualitySample } from '../quality/qualityLadder';
import { readVideoTxStats, VideoSender } from './VideoSender';

const ENDED = ['failed', 'disconnected', 'closed'];

interface LinkListener {
  sendAnswer(sdp: string): void;
  sendCandidate(candidate: IceCandidate): void;
  /** The first time only. */
  onConnected(): void;
  onEnded(): void;
  onChannel(channel: DataChannel): void;
  onVoice(stream: MediaStream): void;
}

export class AnsweringLink {
  /** Null until the answer, and for good when there was no capture then. */
  videoSender: VideoSender | null = null;
  readonly #connection: AnsweringConnection;
  readonly #listener: LinkListener;
  /** The viewer's candidates, until its offer is applied. */
  #pendingIce: IceCandidate[] | null = [];
  /** Our own, until the answer has left: the viewer could not place them. */
  #earlyIce: IceCandidate[] | null = [];
  #voice: { stop(): void } | null = null;
  #connectedOnce = false;
  #isClosed = false;

  constructor(connection: AnsweringConnection, listener: LinkListener) {
    this.#connection = connection;
    this.#listener = listener;
    connection.addEventListener('icecandidate', ({ candidate }) => {
      if (!candidate || this.#isClosed) return;
      if (this.#earlyIce) this.#earlyIce.push(candidate.toJSON());
      else listener.sendCandidate(candidate.toJSON());
    });
    connection.addEventListener('connectionstatechange', () => {
      if (this.#isClosed) return;
      if (ENDED.includes(connection.connectionState)) listener.onEnded();
      else if (connection.connectionState === 'connected') this.#cameUp();
    });
    connection.addEventListener('datachannel', ({ channel }) => {
      // Whoever can open a channel is in, even if the state's own event is still on its way.
      this.#cameUp();
      if (!this.#isClosed) listener.onChannel(channel);
    });
    connection.addEventListener('track', ({ track, streams }) => {
      if (track?.kind !== 'audio' || this.#isClosed) return;
      this.#voice?.stop();
      const voice = playRemoteTrack(track, streams[0]);
      this.#voice = voice;
      listener.onVoice(voice.stream);
    });
  }

  get isUp(): boolean {
    return !this.#isClosed && this.#connection.connectionState === 'connected';
  }

  /** Answers with the capture of that moment. Does no more once the link is closed. */
  async answer(offer: string, capture: () => MediaStream | null): Promise<void> {
    const connection = this.#connection;
    await connection.setRemoteDescription({ type: 'offer', sdp: offer });
    const pending = this.#pendingIce ?? [];
    this.#pendingIce = null;
    for (const candidate of pending) await this.addCandidate(candidate);
    if (this.#isClosed) return;
    this.#addVideo(capture());
    const { sdp = '' } = await connection.createAnswer();
    if (this.#isClosed) return;
    await connection.setLocalDescription({ type: 'answer', sdp });
    if (this.#isClosed) return;
    this.#listener.sendAnswer(sdp);
    for (const candidate of this.#earlyIce ?? []) this.#listener.sendCandidate(candidate);
    this.#earlyIce = null;
  }

  /** A bad candidate costs only itself. */
  async addCandidate(candidate: IceCandidate): Promise<void> {
    if (this.#isClosed) return;
    try {
      if (this.#pendingIce) this.#pendingIce.push(candidate);
      else await this.#connection.addIceCandidate(candidate);
    } catch (error) {
      if (!this.#isClosed) console.warn('[MVMobileHost] addIceCandidate error:', error);
    }
  }

  collectVideoTxStats(): Promise<QualitySample | null> {
    return this.#connection.getStats().then(readVideoTxStats, () => null);
  }

  getSafetyCode(): Promise<string | null> {
    const { localDescription, remoteDescription } = this.#connection;
    return safetyCodeFromSdps(localDescription?.sdp, remoteDescription?.sdp).catch(() => null);
  }

  close(): void {
    this.#isClosed = true;
    this.videoSender = null;
    this.#voice?.stop();
    this.#connection.close();
  }

  #cameUp(): void {
    if (this.#connectedOnce || this.#isClosed) return;
    this.#connectedOnce = true;
    this.#listener.onConnected();
  }

  #addVideo(stream: MediaStream | null): void {
    const [track] = stream?.getVideoTracks() ?? [];
    if (!stream || !track) return;
    try {
      this.videoSender = new VideoSender(this.#connection.addTrack(track, stream));
    } catch (error) {
      console.warn('[MVMobileHost] addTrack (écran) échoué:', error);
    }
  }
}
