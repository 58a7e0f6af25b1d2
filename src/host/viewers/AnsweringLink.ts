// The peer connection to one viewer, from its offer to its end. The phone never offers, and never tries
// to mend a connection: a viewer that has lost it asks anew. Once closed it reports nothing more.
// Picture and voice wait for the event with which the viewer counts as in: a line of its own could
// carry them while the connection as a whole never comes up, and nobody would know of the viewer.
import type { DataChannel, IceCandidate } from '#/platform/webrtc/peerTypes';
import {
  type AnsweringConnection,
  type MediaStream,
  type MediaStreamTrack,
  playRemoteTrack,
} from '#/platform/webrtc/webrtc';
import { safetyCodeFromSdps } from '#/webrtc/safetyCode';
import type { QualitySample } from '../quality/qualityLadder';
import { readVideoTxStats, VideoSender } from './VideoSender';

const ENDED = ['failed', 'disconnected', 'closed'];

interface LinkListener {
  /** What the viewer is to see. */
  capture(): MediaStream | null;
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
  #unplayedVoice: { track: MediaStreamTrack; stream: MediaStream | undefined } | null = null;
  #voice: { track: MediaStreamTrack; stop(): void } | null = null;
  readonly #trackIds = new Set<string>();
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
      if (!track || this.#isClosed) return;
      // The viewer names its tracks. Of two with one name a phone silences only the first.
      if (this.#trackIds.has(track.id)) return listener.onEnded();
      this.#trackIds.add(track.id);
      if (track.kind !== 'audio') return;
      // A phone plays what arrives without being told to.
      track.enabled = false;
      this.#unplayedVoice = { track, stream: streams[0] };
      if (this.#connectedOnce) this.#playVoice();
    });
  }

  get isUp(): boolean {
    return !this.#isClosed && this.#connection.connectionState === 'connected';
  }

  /** Does no more once the link is closed. */
  async answer(offer: string): Promise<void> {
    const connection = this.#connection;
    await connection.setRemoteDescription({ type: 'offer', sdp: offer });
    const pending = this.#pendingIce ?? [];
    this.#pendingIce = null;
    for (const candidate of pending) await this.addCandidate(candidate);
    if (this.#isClosed) return;
    await this.#addVideo();
    if (this.#isClosed) return;
    const { sdp = '' } = await connection.createAnswer();
    if (this.#isClosed) return;
    await connection.setLocalDescription({ type: 'answer', sdp });
    if (this.#isClosed) return;
    this.#listener.sendAnswer(sdp);
    for (const candidate of this.#earlyIce ?? []) this.#listener.sendCandidate(candidate);
    this.#earlyIce = null;
  }

  /** Sends the present capture in place of the one before. */
  async showCapture(): Promise<void> {
    const [track] = this.#listener.capture()?.getVideoTracks() ?? [];
    if (track && this.#connectedOnce) await this.videoSender?.replaceTrack(track);
  }

  /** Shows and plays nothing any more, while the connection stays for a last word. */
  fallSilent(): void {
    void this.videoSender?.replaceTrack(null);
    if (this.#voice) this.#voice.track.enabled = false;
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
    void this.showCapture();
    this.#playVoice();
  }

  #playVoice(): void {
    if (!this.#unplayedVoice || this.#isClosed) return;
    const { track, stream } = this.#unplayedVoice;
    this.#unplayedVoice = null;
    this.#voice?.stop();
    track.enabled = true;
    const voice = playRemoteTrack(track, stream);
    this.#voice = { track, stop: voice.stop };
    this.#listener.onVoice(voice.stream);
  }

  /** The answer promises a picture, whose place stays empty until the viewer is in. */
  async #addVideo(): Promise<void> {
    const stream = this.#listener.capture();
    const [track] = stream?.getVideoTracks() ?? [];
    if (!stream || !track) return;
    let sender: ReturnType<AnsweringConnection['addTrack']>;
    try {
      sender = this.#connection.addTrack(track, stream);
    } catch (error) {
      console.warn('[MVMobileHost] addTrack (écran) échoué:', error);
      return;
    }
    await sender.replaceTrack(null);
    // The phone's library keeps a failure to itself.
    if (sender.track) throw new Error('The picture could not be held back');
    this.videoSender = new VideoSender(sender);
  }
}
