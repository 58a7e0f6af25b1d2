// A peer connection below the WebRTC library's JavaScript. The test plays its far end: a host that
// answers the app's offer, or a viewer that offers.
import { newTag, sendEvent } from './bridge';
import { NativeChannel } from './NativeChannel';
import {
  type Direction,
  directionOf,
  type Kind,
  NativeLine,
  receives,
  type SenderParameters,
  sends,
} from './NativeLine';
import type { NativeTrack } from './nativeCapture';

export type Description = { type: 'offer' | 'answer'; sdp: string };
type SdpLine = {
  kind: Kind;
  direction: Direction;
  /** What the far end calls the track that it sends. */
  trackName?: string;
};

const NEAR_FINGERPRINT = Array(32).fill('A1').join(':');
const FAR_FINGERPRINT = Array(32).fill('B2').join(':');

/** The longest message that the library's own WebRTC takes, either way. */
const LONGEST_MESSAGE = 262_144;

/** What it says of the longest message that it takes; not every WebRTC says anything. */
type MessageSize = { longestMessage?: number | null };

function writeSdp(
  fingerprint: string,
  lines: SdpLine[],
  longestMessage: number | null = LONGEST_MESSAGE,
): string {
  const media = lines.flatMap(({ kind, direction, trackName }, mid) => [
    `m=${kind} 9 UDP/TLS/RTP/SAVPF ${kind === 'audio' ? 111 : 96}`,
    `a=mid:${mid}`,
    ...(trackName ? [`a=msid:- ${trackName}`] : []),
    `a=${direction}`,
    kind === 'audio' ? 'a=rtpmap:111 opus/48000/2' : 'a=rtpmap:96 VP8/90000',
  ]);
  const head = ['v=0', `a=ice-ufrag:${newTag('ice')}`, `a=fingerprint:sha-256 ${fingerprint}`];
  const size = longestMessage === null ? [] : [`a=max-message-size:${longestMessage}`];
  const data = ['m=application 9 UDP/DTLS/SCTP webrtc-datachannel', ...size, ''];
  return [...head, ...media, ...data].join('\r\n');
}

function readSdp(sdp: string): SdpLine[] {
  if (!sdp.startsWith('v=0')) throw new Error('SessionDescription is NULL.');
  const found = sdp.matchAll(
    /^m=(audio|video) [\s\S]*?^(?:a=msid:- (\S+)\r\n)?a=(sendrecv|sendonly|recvonly|inactive)/gm,
  );
  return [...found].map(([, kind, trackName, direction]) => {
    return { kind, direction, trackName } as SdpLine;
  });
}

/** What a viewer offers to the app as a host; with `speaks`, a line for its microphone too, or one for
 * each name in the list. */
export function viewerOffer({
  speaks = false,
  longestMessage,
}: MessageSize & { speaks?: boolean | string[] } = {}): string {
  const names = speaks === true ? [undefined] : speaks || [];
  const voices = names.map((trackName): SdpLine => {
    return { kind: 'audio', direction: 'sendonly', trackName };
  });
  const lines: SdpLine[] = [{ kind: 'video', direction: 'recvonly' }, ...voices];
  return writeSdp(FAR_FINGERPRINT, lines, longestMessage);
}

export class NativePeer {
  readonly lines: NativeLine[] = [];
  readonly channels: NativeChannel[] = [];
  /** The far end's candidates that were taken. */
  readonly candidates: string[] = [];
  /** What `getStats` reports. */
  stats: ({ id: string; type: string } & Record<string, unknown>)[] = [];
  signalingState = 'stable';
  local: Description | null = null;
  remote: Description | null = null;
  isDisposed = false;

  constructor(
    readonly id: number,
    public configuration: unknown,
  ) {}

  get isClosed(): boolean {
    return this.signalingState === 'closed';
  }

  get longestMessage(): number {
    const stated = this.remote?.sdp.match(/a=max-message-size:(\d+)/)?.[1] ?? 65_536;
    return Math.min(Number(stated) || LONGEST_MESSAGE, LONGEST_MESSAGE);
  }

  channel(label: string): NativeChannel {
    const channel = this.channels.findLast((one) => one.label === label);
    if (!channel) throw new Error(`There is no channel "${label}"`);
    return channel;
  }

  line(kind: Kind): NativeLine | undefined {
    return this.lines.find((line) => line.kind === kind);
  }

  /** The name by which a video view finds the far end's picture. */
  get farStreamTag(): string {
    return `far-${this.id}`;
  }

  /** What a host answers to the app's offer; a phone `sendsVideo` as a track, a computer doesn't. */
  hostAnswer({
    sendsVideo = false,
    longestMessage,
  }: MessageSize & { sendsVideo?: boolean } = {}): string {
    const lines = this.lines.map(({ kind, direction }) => ({
      kind,
      direction: directionOf(sendsVideo && kind === 'video', sends(direction)),
    }));
    return writeSdp(FAR_FINGERPRINT, lines, longestMessage);
  }

  /** The two ends find each other, and the app's channels open. */
  connect(): void {
    if (!this.local || !this.remote) throw new Error('The two ends have not agreed yet');
    this.become('connecting');
    this.become('connected');
    for (const channel of this.channels) channel.open();
  }

  become(connectionState: 'connecting' | 'connected' | 'disconnected' | 'failed' | 'closed'): void {
    this.#tell('peerConnectionStateChanged', { connectionState });
  }

  /** The far end makes a channel. */
  openChannel(label: string): NativeChannel {
    const channel = new NativeChannel(this, label);
    channel.state = 'open';
    this.channels.push(channel);
    this.#tell('peerConnectionDidOpenDataChannel', { dataChannel: channel.describe() });
    return channel;
  }

  /** This end finds a road. */
  findCandidate(candidate: string): void {
    this.#tell('peerConnectionGotICECandidate', {
      candidate: { candidate, sdpMid: '0', sdpMLineIndex: 0 },
      sdp: this.local ?? {},
    });
  }

  // The rest is what the library's JavaScript asks for.

  addLine(kind: Kind, direction: Direction, encodings?: SenderParameters['encodings']): NativeLine {
    const line = new NativeLine(this.id, kind, direction);
    if (encodings) line.parameters = { encodings };
    this.lines.push(line);
    return line;
  }

  /** A line of its kind that sends nothing yet is used before a new one is made. */
  addTrack(track: NativeTrack): NativeLine {
    const free = this.lines.find((line) => line.kind === track.kind && !sends(line.direction));
    const line = free ?? this.addLine(track.kind, 'sendrecv');
    line.direction = directionOf(true, receives(line.direction));
    line.setTrack(track);
    return line;
  }

  create(type: Description['type']): Description {
    if (type === 'answer') this.#expectState('have-remote-offer');
    const lines = type === 'offer' ? this.lines : this.lines.filter((line) => line.farDirection);
    return { type, sdp: writeSdp(NEAR_FINGERPRINT, lines) };
  }

  setLocal(description: Description): void {
    readSdp(description.sdp);
    if (description.type === 'offer') this.#expectState('stable', 'have-local-offer');
    else this.#expectState('have-remote-offer');
    for (const [mid, line] of this.lines.entries()) line.mid ??= String(mid);
    this.local = description;
    this.#signal(description.type === 'offer' ? 'have-local-offer' : 'stable');
  }

  /** Gives the lines that the description has added. */
  setRemote(description: Description): NativeLine[] {
    const farLines = readSdp(description.sdp);
    if (description.type === 'answer') this.#expectState('have-local-offer');
    const known = this.lines.length;
    for (const [index, { kind, direction, trackName }] of farLines.entries()) {
      const mid = String(index);
      const line =
        this.lines.find((one) => one.mid === mid) ??
        this.lines.find((one) => one.mid === null && one.kind === kind) ??
        this.addLine(kind, 'recvonly');
      const wasArriving = line.farDirection !== null && sends(line.farDirection);
      line.mid = mid;
      line.farDirection = direction;
      if (trackName) line.receiverId = trackName;
      if (sends(direction) && !wasArriving) this.#tellOfTrack(line);
    }
    this.remote = description;
    this.#signal(description.type === 'offer' ? 'have-remote-offer' : 'stable');
    return this.lines.slice(known);
  }

  close(): void {
    if (this.isClosed) return;
    for (const channel of this.channels) channel.close();
    this.become('closed');
    this.#signal('closed');
  }

  /** A picture comes in a stream; a voice that was put on its line later comes without one. */
  #tellOfTrack(line: NativeLine): void {
    const transceiver = line.describe();
    const stream = { streamId: 'far', streamReactTag: this.farStreamTag };
    const streams = line.kind === 'video' ? [stream] : [];
    this.#tell('peerConnectionOnTrack', { streams, transceiver, receiver: transceiver.receiver });
  }

  #expectState(...states: string[]): void {
    if (states.includes(this.signalingState)) return;
    throw new Error(`Called in wrong state: ${this.signalingState}`);
  }

  #signal(signalingState: string): void {
    this.signalingState = signalingState;
    this.#tell('peerConnectionSignalingStateChanged', { signalingState });
  }

  #tell(name: string, event: object): void {
    sendEvent(name, { pcId: this.id, ...event });
  }
}
