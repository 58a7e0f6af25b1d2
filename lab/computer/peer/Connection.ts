// One viewer's peer connection itself, inside its own process: answers offers, and carries messages
// between the viewer's channels and the computer.
import wrtc from '@roamhq/wrtc';
import { meterSound } from './meterSound.ts';
import type { FromPeer, Picture } from './peerMessages.ts';

/** The library doesn't say when a channel drains. */
const DRAIN_LOOK_MS = 4;

/**
 * One channel and its count of binary bytes: `given` were handed to it, `left` had gone out of its
 * buffer at the last look. `look` is set only while a timer watches the buffer.
 */
type Kept = { channel: RTCDataChannel; given: number; left: number; look?: NodeJS.Timeout };

/**
 * Everything that happens here leaves through the one `tell` function: answers, candidates,
 * states, and what channels receive and drain. Calls that come too early or too late, for a
 * channel or track that isn't there, do nothing.
 */
export class Connection {
  /**
   * Without ICE servers it gathers only addresses of the machine itself.
   */
  readonly #connection = new wrtc.RTCPeerConnection({ iceServers: [] });
  readonly #tell: (message: FromPeer) => void;
  readonly #channels = new Map<string, Kept>();
  /**
   * Candidates that came before the viewer's offer was set; #answer hands them over.
   */
  readonly #early: RTCIceCandidateInit[] = [];
  #source: InstanceType<typeof wrtc.nonstandard.RTCVideoSource> | undefined;
  #answering: Promise<void> = Promise.resolve();
  /**
   * Runs on over the whole connection, even when the viewer opens a new "file" channel.
   */
  #fileBytes = 0;

  constructor(tell: (message: FromPeer) => void) {
    this.#tell = tell;
    const connection = this.#connection;
    connection.onicecandidate = ({ candidate }) => {
      // The last event has no candidate and only marks the end of the gathering. The others are
      // told as plain objects.
      if (candidate) tell({ name: 'candidate', candidate: candidate.toJSON() });
    };
    connection.ondatachannel = ({ channel }) => this.#keep(channel);
    connection.ontrack = ({ track }) => {
      if (track.kind === 'audio')
        meterSound(track, (loudness) => tell({ name: 'loudness', loudness }));
    };
    connection.onconnectionstatechange = () => {
      tell({ name: 'state', state: connection.connectionState });
    };
  }

  /** Answers the first offer, and later ones that restart the transport. */
  take(offer: string, withTrack: boolean): void {
    // Offers wait for each other, so two negotiations never mix. The `catch` stays inside the
    // chain: a failed offer is told as "noAnswer", and the next one can still be answered.
    this.#answering = this.#answering
      .then(() => this.#answer(offer, withTrack))
      .catch((error) => this.#tell({ name: 'noAnswer', reason: String(error) }));
  }

  async addCandidate(candidate: RTCIceCandidateInit): Promise<void> {
    // The connection refuses candidates as long as it has no remote description.
    if (!this.#connection.remoteDescription) {
      this.#early.push(candidate);
      return;
    }
    try {
      await this.#connection.addIceCandidate(candidate);
    } catch (error) {
      // On a closed connection a late candidate is to be expected. Otherwise a bad one is only
      // logged, as another may still connect.
      if (this.#connection.signalingState === 'closed') return;
      console.warn('A candidate of the viewer could not be used:', error);
    }
  }

  send(label: string, message: string | Uint8Array): void {
    const kept = this.#channels.get(label);
    if (!kept) return;
    try {
      // The copy has a buffer of its own, exactly as long as the message, even if the message was
      // a view into a larger one.
      if (typeof message === 'string') kept.channel.send(message);
      else kept.channel.send(new Uint8Array(message));
    } catch {
      // It has just closed, and the computer is about to hear of it.
    }
    // Text is sent but not counted, so the drain reports follow binary data only.
    if (typeof message === 'string') return;
    kept.given += message.length;
    // One timer for each channel: further messages while it runs only raise `given`.
    kept.look ??= setTimeout(() => this.#lookAtDrain(label, kept), DRAIN_LOOK_MS);
  }

  /**
   * Until an offer has been answered with a track there is no source, and pictures are dropped.
   */
  show(picture: Picture): void {
    this.#source?.onFrame({ ...picture, data: new Uint8Array(picture.data) });
  }

  closeChannel(label: string): void {
    this.#channels.get(label)?.channel.close();
  }

  close(): void {
    this.#connection.close();
  }

  /**
   * The order matters: the offer must be set before candidates are added, and the track must be
   * there before the answer is made, or the answer wouldn't mention it. A later offer finds
   * #source set and adds no second track.
   */
  async #answer(offer: string, withTrack: boolean): Promise<void> {
    const connection = this.#connection;
    await connection.setRemoteDescription({ type: 'offer', sdp: offer });
    if (withTrack && !this.#source) {
      this.#source = new wrtc.nonstandard.RTCVideoSource({ isScreencast: true });
      const track = this.#source.createTrack();
      connection.addTrack(track, new wrtc.MediaStream([track]));
    }
    // Emptying the list while taking it keeps a later offer from adding the same candidates again.
    for (const candidate of this.#early.splice(0)) await this.addCandidate(candidate);
    const answer = await connection.createAnswer();
    await connection.setLocalDescription(answer);
    this.#tell({ name: 'answer', sdp: answer.sdp ?? '' });
  }

  #lookAtDrain(label: string, kept: Kept): void {
    // A channel that is no longer open counts as empty, so that the watching ends.
    const waiting = kept.channel.readyState === 'open' ? kept.channel.bufferedAmount : 0;
    const left = kept.given - waiting;
    // Tells the total so far, not the step: with 100,000 given and 30,000 waiting it says 70,000,
    // and nothing again until that grows.
    if (left > kept.left) this.#tell({ name: 'left', label, bytes: left });
    kept.left = left;
    // Starts the same timer anew while something waits. Clearing the field lets the next binary
    // message set up another.
    if (waiting > 0) kept.look?.refresh();
    else kept.look = undefined;
  }

  /** For a journey that narrows its line, and opens this channel to learn what is still on it. */
  #giveReceipt(bytes: number): void {
    this.#fileBytes += bytes;
    // Sends the total as text; if the viewer has opened no "receipts" channel, `send` drops it.
    this.send('receipts', String(this.#fileBytes));
  }

  #keep(channel: RTCDataChannel): void {
    const { label } = channel;
    // Without this, binary data could come as a Blob, which the Uint8Array below can't wrap.
    channel.binaryType = 'arraybuffer';
    // A new channel with a known label takes the old one's place and counts from 0.
    this.#channels.set(label, { channel, given: 0, left: 0 });
    channel.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
      const message = typeof data === 'string' ? data : new Uint8Array(data);
      this.#tell({ name: 'received', label, message });
      if (label === 'file' && typeof message !== 'string') this.#giveReceipt(message.length);
    };
    channel.onclose = () => this.#tell({ name: 'closed', label });
    // A channel that is already open may fire no further event, so its state is looked at first.
    if (channel.readyState === 'open') this.#tell({ name: 'opened', label });
    else channel.onopen = () => this.#tell({ name: 'opened', label });
  }
}
