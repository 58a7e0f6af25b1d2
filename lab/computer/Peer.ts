// The computer's end of one viewer's peer connection: answers offers, keeps the channels that the
// viewer opened.
import wrtc from '@roamhq/wrtc';

export interface PeerEvents {
  answer(sdp: string): void;
  candidate(candidate: RTCIceCandidateInit): void;
  opened(label: string): void;
  closed(label: string): void;
  /** The text, or the bytes, that arrived on a channel. */
  received(label: string, message: string | Uint8Array): void;
  track(track: MediaStreamTrack): void;
  connected(): void;
  /** The connection is gone for good. */
  lost(): void;
}

export class Peer {
  readonly #connection: RTCPeerConnection;
  readonly #events: PeerEvents;
  readonly #channels = new Map<string, RTCDataChannel>();
  readonly #early: RTCIceCandidateInit[] = [];
  /** The picture, until it has been added to the answer of the first offer. */
  #track: MediaStreamTrack | undefined;
  #answering: Promise<void> = Promise.resolve();
  #closed = false;

  constructor(events: PeerEvents, track?: MediaStreamTrack) {
    this.#events = events;
    this.#track = track;
    const connection = new wrtc.RTCPeerConnection({ iceServers: [] });
    this.#connection = connection;
    connection.onicecandidate = ({ candidate }) => {
      if (candidate) events.candidate(candidate.toJSON());
    };
    connection.ondatachannel = ({ channel }) => this.#keep(channel);
    connection.ontrack = ({ track }) => events.track(track);
    connection.onconnectionstatechange = () => {
      if (this.#closed) return;
      if (connection.connectionState === 'connected') events.connected();
      if (connection.connectionState === 'failed') events.lost();
    };
  }

  /** Answers the first offer, and later ones that restart the transport. */
  take(offer: string): Promise<void> {
    this.#answering = this.#answering.then(async () => {
      if (this.#closed) return;
      const connection = this.#connection;
      await connection.setRemoteDescription({ type: 'offer', sdp: offer });
      if (this.#track) connection.addTrack(this.#track, new wrtc.MediaStream([this.#track]));
      this.#track = undefined;
      for (const candidate of this.#early.splice(0)) await this.#add(candidate);
      const answer = await connection.createAnswer();
      await connection.setLocalDescription(answer);
      this.#events.answer(answer.sdp ?? '');
    });
    return this.#answering;
  }

  async addCandidate(candidate: RTCIceCandidateInit): Promise<void> {
    if (this.#connection.remoteDescription) await this.#add(candidate);
    else this.#early.push(candidate);
  }

  /** The two descriptions from which both ends compute the safety code. */
  get descriptions(): [string | undefined, string | undefined] {
    const { localDescription, remoteDescription } = this.#connection;
    return [localDescription?.sdp, remoteDescription?.sdp];
  }

  get connected(): boolean {
    return this.#connection.connectionState === 'connected';
  }

  get channels(): string[] {
    return [...this.#channels.keys()];
  }

  waiting(label: string): number {
    return this.#channels.get(label)?.bufferedAmount ?? 0;
  }

  /** Gives false when the channel is not open. */
  send(label: string, message: string | Uint8Array): boolean {
    const channel = this.#channels.get(label);
    if (channel?.readyState !== 'open') return false;
    try {
      if (typeof message === 'string') channel.send(message);
      else channel.send(new Uint8Array(message));
      return true;
    } catch {
      // It has just closed, which the property doesn't show yet.
      return false;
    }
  }

  closeChannel(label: string): void {
    this.#channels.get(label)?.close();
  }

  close(): void {
    if (this.#closed) return;
    this.#closed = true;
    this.#connection.close();
  }

  #keep(channel: RTCDataChannel): void {
    const { label } = channel;
    channel.binaryType = 'arraybuffer';
    this.#channels.set(label, channel);
    channel.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
      this.#events.received(label, typeof data === 'string' ? data : new Uint8Array(data));
    };
    // A viewer that goes closes its channels long before the transport is known to have failed.
    channel.onclose = () => {
      if (this.#closed) return;
      if (label === 'hid') this.#events.lost();
      else this.#events.closed(label);
    };
    if (channel.readyState === 'open') this.#events.opened(label);
    else channel.onopen = () => this.#events.opened(label);
  }

  async #add(candidate: RTCIceCandidateInit): Promise<void> {
    try {
      await this.#connection.addIceCandidate(candidate);
    } catch (error) {
      if (!this.#closed) console.warn('A candidate of the viewer could not be used:', error);
    }
  }
}
