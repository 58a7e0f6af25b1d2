// One viewer's session: its connection and channels, the display it looks at, and what it may do.
import { Habits } from '../Habits.ts';
import { ControlChannel } from './channels/ControlChannel.ts';
import type { QualityLevel } from './channels/hidMessages.ts';
import { ProcessChannel } from './channels/ProcessChannel.ts';
import { sendImage } from './channels/sendImage.ts';
import { TerminalChannel } from './channels/TerminalChannel.ts';
import type { Host, HostMessage, Posture, Visit } from './channels/Visit.ts';
import { wordingOf } from './channels/wording.ts';
import { FileChannel } from './files/FileChannel.ts';
import type { FileDesk } from './files/FileDesk.ts';
import type { FileLine } from './files/Transfer.ts';
import type { FrameTaker } from './media/FrameFeed.ts';
import { PictureTrack } from './media/PictureTrack.ts';
import { Peer } from './peer/Peer.ts';
import type { ConnectionRequest, SignallingLink } from './SignallingLink.ts';
import { safetyCode } from './safetyCode.ts';

/** The computer, as one of its sessions knows it. */
interface SessionHost extends Host {
  /**
   * Null when there is no line to the server; answers and candidates are then silently not sent.
   */
  readonly link: SignallingLink | null;
  readonly files: FileDesk;
  crashes: number;
  countViewers(): void;
  /**
   * May be called more than once for a session: by a lost connection, by the closing "file"
   * channel and by the timer of a drop.
   */
  leave(session: ViewerSession): void;
  annotate(from: ViewerSession, message: string): void;
  record(viewerId: string, channel: string, message: string | Uint8Array): void;
}

const JPEG_QUALITY: Record<QualityLevel, number> = {
  auto: 75,
  high: 88,
  medium: 60,
  low: 35,
};
/** Beyond this the viewer is behind, and older frames would only delay newer ones. */
const WAITING_PICTURE_BYTES = 300_000;
/**
 * Both the age at which #lately() forgets a frame and the divisor in bytesASecond(), so the two
 * stay in step.
 */
const RATE_WINDOW_MS = 2000;
/** The library may never say that a channel has closed, if the viewer was sending on it just then. */
const CHANNEL_CLOSES_MS = 1500;

/**
 * Joins one viewer's peer connection to the parts of the computer. Messages arrive in #received,
 * which records them and hands them to the channel object for their label; replies go back through
 * the peer. Pictures take one of two ways: with a PictureTrack the session paints the display
 * itself, otherwise it is a taker in the feed of the display it looks at, and the feed calls
 * show(). It has to be in one feed at most, which look() and close() see to. The session doesn't
 * end itself on a lost connection but tells the computer through leave().
 */
export class ViewerSession implements FrameTaker, Visit {
  readonly request: ConnectionRequest;
  /** The person at the computer let the viewer in, and can compare the safety code. */
  attended = false;
  /** Whether the viewer says that its microphone is on. */
  speaks = false;
  qualityLevel: QualityLevel = 'auto';
  readonly files: FileChannel;
  readonly #habits: Habits;
  readonly #computer: SessionHost;
  readonly #peer: Peer;
  readonly #control: ControlChannel;
  readonly #terminal: TerminalChannel;
  readonly #processes: ProcessChannel;
  readonly #track: PictureTrack | undefined;
  #posture: Posture;
  /**
   * Goes to feedOf(), which throws for an unknown id, so the computer must have a display 1.
   */
  #displayId = 1;
  #closed = false;
  /** Runs while the connection is to end with its "file" channel. */
  #dropping: NodeJS.Timeout | undefined;
  /**
   * Size and time of the frames sent within the rate window; show() drops older entries with each
   * frame it sends.
   */
  #sent: { at: number; bytes: number }[] = [];
  #frames = 0;

  constructor(computer: SessionHost, request: ConnectionRequest, posture?: Posture) {
    this.#computer = computer;
    this.request = request;
    this.#habits = new Habits(computer.options.seed);
    this.#posture = posture ?? { viewOnly: false, permLevel: 'full' };
    const { viewerId, toolsOnly } = request;
    const { machine, options } = computer;
    if (options.picture === 'track' && !toolsOnly) {
      const shown = () => machine.displayOf(this.#displayId);
      // `shown` looks up the display at each call, so look() only has to change #displayId. #peer
      // is set just below, so no picture may be delivered while the track is being constructed.
      this.#track = new PictureTrack(
        shown,
        (g, display) => machine.desktop.paint(g, display),
        (picture) => this.#peer.show(picture),
      );
    }
    this.#peer = new Peer({
      answer: (sdp) => computer.link?.answer(viewerId, sdp),
      candidate: (candidate) => computer.link?.candidate(viewerId, candidate),
      opened: (label) => this.#opened(label),
      closed: (label) => {
        // The other channels may close without any consequence here.
        if (label !== 'file') return;
        this.files.close();
        // During a drop the closed channel is the sign that everything is over, so there is no
        // need to wait for the timer.
        if (this.#dropping) computer.leave(this);
      },
      received: (label, message) => this.#received(label, message),
      connected: () => computer.countViewers(),
      lost: () => computer.leave(this),
      crashed: () => {
        computer.crashes += 1;
        computer.leave(this);
      },
    });
    // #fileLine() takes hold of #peer, so the peer has to exist by now.
    this.files = new FileChannel(this.#fileLine(), computer.files, viewerId);
    this.files.allow(this.#posture.permLevel === 'full');
    this.#control = new ControlChannel(computer, this);
    this.#terminal = new TerminalChannel((message) => {
      this.#peer.send('term', JSON.stringify(message));
    }, machine);
    this.#processes = new ProcessChannel((text) => {
      this.#peer.send('procs', text);
    }, machine.processes);
  }

  get quality(): number {
    return JPEG_QUALITY[this.qualityLevel];
  }

  get displayId(): number {
    return this.#displayId;
  }

  get posture(): Posture {
    return this.#posture;
  }

  get mayUseClipboard(): boolean {
    // Worked out from the posture at each use, so a change counts at once. With viewOnly true and
    // permLevel "full" the clipboard is refused, although files stay allowed.
    return !this.#posture.viewOnly && this.#posture.permLevel === 'full';
  }

  get connected(): boolean {
    return this.#peer.connected;
  }

  get channels(): string[] {
    return this.#peer.channels;
  }

  get loudness(): number {
    return this.#peer.loudness;
  }

  get safetyCode(): string | null {
    return safetyCode(...this.#peer.descriptions);
  }

  /** Answers the viewer's offer, also one that restarts the transport. */
  answer(offer: string): Promise<void> {
    return this.#peer.take(offer, this.#track !== undefined);
  }

  addCandidate(candidate: RTCIceCandidateInit): void {
    this.#peer.addCandidate(candidate);
  }

  say(message: HostMessage): void {
    this.#peer.send('hid', wordingOf(this.#habits, message));
  }

  saySecurity(): void {
    this.#control.saySecurity();
  }

  /**
   * Writes the frame's number over its first four bytes, lowest byte first: the second frame sent
   * starts with 1, 0, 0, 0. The frame must therefore leave them free and begin at the start of its
   * buffer.
   */
  show(frame: Uint8Array<ArrayBuffer>): boolean {
    // False tells the feed that the viewer is behind. Exactly 300,000 waiting bytes still pass;
    // one more and the frame is skipped.
    if (this.#peer.waiting('video') > WAITING_PICTURE_BYTES) return false;
    // Whoever counts its frames notices the lost ones.
    new DataView(frame.buffer).setUint32(0, this.#frames, true);
    if (this.#peer.send('video', frame)) {
      this.#frames += 1;
      this.#sent = [...this.#lately(), { at: performance.now(), bytes: frame.length }];
    }
    // Also true when the channel turned the frame down; such a frame uses up no number and doesn't
    // count towards the rate.
    return true;
  }

  play(packet: Uint8Array<ArrayBuffer>): void {
    this.#peer.send('audio', packet);
  }

  draw(annotation: string): void {
    this.#peer.send('annot', annotation);
  }

  copyImage(image: Uint8Array): void {
    if (this.mayUseClipboard) sendImage(this.#peer, image);
  }

  look(displayId: number): void {
    const { machine } = this.#computer;
    // Has to come before #displayId changes, or the session would stay in the old feed and get
    // pictures of both displays.
    machine.feedOf(this.#displayId).remove(this);
    // Keeps the id of the display that was found, not the one asked for: an unknown id leads to
    // the first display, and feedOf() would throw on it.
    this.#displayId = machine.displayOf(displayId).id;
    if (!this.#track && !this.request.toolsOnly) machine.feedOf(this.#displayId).add(this);
    this.sayDisplay();
    this.sayDisplays();
  }

  setPosture(change: Partial<Posture>): void {
    // Only the given fields change: { viewOnly: true } leaves permLevel as it was.
    this.#posture = { ...this.#posture, ...change };
    this.files.allow(this.#posture.permLevel === 'full');
    this.sayPosture();
  }

  sayDisplay(): void {
    const { width, height } = this.#computer.machine.displayOf(this.#displayId);
    this.say({ type: 'screen_info', width, height });
  }

  sayDisplays(): void {
    const { displays } = this.#computer.machine.desktop;
    const list = displays.map(({ id, width, height, isPrimary }) => {
      return { id, width, height, is_primary: isPrimary };
    });
    this.say({ type: 'displays', list, currentId: this.#displayId });
  }

  sayPosture(): void {
    this.say({ type: 'posture_state', ...this.#posture });
  }

  /** What the picture took of the line lately. */
  bytesASecond(): number {
    const bytes = this.#lately().reduce((sum, frame) => sum + frame.bytes, 0);
    // With 120,000 bytes sent in the last two seconds this gives 60,000. The divisor is the whole
    // window even when the session is younger than that.
    return bytes / (RATE_WINDOW_MS / 1000);
  }

  crash(): void {
    this.#peer.crash();
  }

  /** Its viewer has left. What they said last may still be on its way up from the connection's process,
   * ahead of the news that their channels have closed. */
  hearOut(): void {
    // File transfers stop now, while the other channels are still heard until close() runs.
    this.files.close();
    setTimeout(() => this.close(), CHANNEL_CLOSES_MS);
  }

  close(): void {
    // hearOut() leaves a timer that calls this, possibly after somebody else has closed the
    // session.
    if (this.#closed) return;
    this.#closed = true;
    // Otherwise a pending drop would report a session as leaving that is already closed.
    clearTimeout(this.#dropping);
    this.#control.close();
    this.#terminal.close();
    // Can be the second call, after hearOut() or after the channel itself has closed, so
    // FileChannel has to bear repetition.
    this.files.close();
    this.#track?.stop();
    this.#computer.machine.feedOf(this.#displayId).remove(this);
    this.#peer.close();
  }

  #fileLine(): FileLine {
    const peer = this.#peer;
    const { options } = this.#computer;
    return {
      options,
      say: (message) => peer.send('file', JSON.stringify(message)),
      send: (chunk) => peer.send('file', chunk),
      waiting: () => peer.waiting('file'),
      drop: () => {
        // The channel goes first, behind what was sent on it.
        peer.closeChannel('file');
        // With this option the drop costs the viewer only its "file" channel, and the connection
        // lives on.
        if (options.drops === 'channel') return;
        // The fallback in case the closing is never reported. Setting #dropping also lets the
        // `closed` handler end the session sooner.
        this.#dropping = setTimeout(() => this.#computer.leave(this), CHANNEL_CLOSES_MS);
      },
    };
  }

  #lately() {
    const since = performance.now() - RATE_WINDOW_MS;
    return this.#sent.filter(({ at }) => at > since);
  }

  #opened(label: string): void {
    const { machine } = this.#computer;
    if (label === 'hid') this.#control.greet();
    // A viewer that joins late gets the drawings that are already on the screen.
    if (label === 'annot') for (const drawing of machine.annotations.replay()) this.draw(drawing);
    // The same condition as in look(): the feed serves only sessions that have no track and want
    // more than tools.
    if (label === 'video' && !this.#track && !this.request.toolsOnly) {
      machine.feedOf(this.#displayId).add(this);
    }
  }

  #received(label: string, message: string | Uint8Array): void {
    // Comes before any filtering, so the record also holds bytes and messages that nobody answers.
    this.#computer.record(this.request.viewerId, label, message);
    if (label === 'file') this.files.receive(message);
    // Only "file" takes bytes; on the other channels they go no further than the record.
    if (typeof message !== 'string') return;
    // Input and annotations are tested before the `answers` option, so "none" silences just the
    // terminal and the process list.
    if (label === 'hid') this.#control.receive(message);
    else if (label === 'annot') this.#computer.annotate(this, message);
    else if (this.#computer.options.answers === 'none') return;
    else if (label === 'term') this.#terminal.receive(message);
    else if (label === 'procs') this.#processes.receive(message);
  }
}
