// The eight channels of one peer connection and their clients. They end with it: what an old channel
// still says or does after that touches nothing of the next connection.
import type { DataChannel } from '#/platform/webrtc/peerTypes';
import type { PeerConnection } from '#/platform/webrtc/webrtc';
import type { CallbackSlots } from './CallbackSlots';
import { AnnotationChannel } from './channels/AnnotationChannel';
import { ClipboardImageReceiver } from './channels/ClipboardImageReceiver';
import {
  type HostMessage,
  type HostPlatform,
  readHostMessage,
  type ViewerMessage,
} from './channels/hidMessages';
import { ProcMgrViewerChannel } from './channels/ProcMgrViewerChannel';
import { type ChannelClient, type SendText, senderOf, serveChannel } from './channels/serveChannel';
import { TerminalViewerChannel } from './channels/TerminalViewerChannel';
import { readVideoFrame } from './channels/videoFrame';
import { closeWhenHeard } from './farewell';
import { type SessionMessage, tellHostReport } from './hostReports';

/** Late pictures and sounds are dropped rather than waited for. */
const MEDIA = { ordered: false, maxRetransmits: 0 };
/**
 * With no limit on retransmits or lifetime, a data channel resends until a message has arrived, so
 * what goes over these channels comes complete and in order.
 */
const RELIABLE = { ordered: true };

export class SessionChannels {
  readonly annotations: AnnotationChannel;
  readonly terminalViewer: TerminalViewerChannel;
  readonly procMgrViewer: ProcMgrViewerChannel;
  /** Sends a text on the control channel and says whether it left. */
  readonly sendText: SendText;
  /**
   * Its state stands for the whole connection: isAlive, isOpen and the report that the host hung
   * up go by this channel alone.
   */
  readonly #hid: DataChannel;
  hostPlatform: HostPlatform | undefined;
  readonly #slots: CallbackSlots;
  readonly #onSessionMessage: (message: SessionMessage) => void;
  readonly #channels: DataChannel[] = [];
  readonly #clients: ChannelClient[] = [];
  /**
   * The state last told, so that the slot hears of changes only.
   */
  #hidIsOpen = false;
  /**
   * Set by close() and never reset. From then on incoming messages, channel states and hang-ups
   * are swallowed.
   */
  #isClosed = false;

  /** The host accepts the channels by their labels, which are opened in this order. */
  constructor(
    connection: PeerConnection,
    slots: CallbackSlots,
    onSessionMessage: (message: SessionMessage) => void,
    fileClientOf: (channel: DataChannel) => ChannelClient,
  ) {
    this.#slots = slots;
    this.#onSessionMessage = onSessionMessage;
    const open = (label: string, options: typeof MEDIA | typeof RELIABLE) => {
      const channel = connection.createDataChannel(label, options);
      this.#channels.push(channel);
      return channel;
    };

    const hid = open('hid', RELIABLE);
    this.#hid = hid;
    this.sendText = senderOf(hid);
    this.#serve(hid, { onString: (text) => this.#readHid(text), dispose() {} });
    hid.addEventListener('open', () => this.#tellHid(true));
    // A close that this side didn't ask for means that the host hung up. After close() the event
    // may still come, but by then both the state and the hang-up are held back.
    hid.addEventListener('close', () => {
      this.#tellHid(false);
      if (!this.#isClosed) onSessionMessage({ type: 'hung_up' });
    });

    this.#serve(open('audio', MEDIA), {
      onString() {},
      onBinary: (packet) => slots.onAudioData.tell(packet),
      dispose() {},
    });
    this.#serve(open('video', MEDIA), {
      onString() {},
      onBinary: (data) => {
        // Data that doesn't read as a frame yields nothing here and is dropped; the callback hears
        // only of whole frames.
        const frame = readVideoFrame(data);
        if (frame) slots.onVideoData.tell(frame.image, frame.width, frame.height);
      },
      dispose() {},
    });
    const file = open('file', RELIABLE);
    this.#serve(file, fileClientOf(file));

    const term = open('term', RELIABLE);
    term.addEventListener('open', () => slots.onToolChannelOpen.tell('term'));
    // The tell functions are handed over without their slots, so they have to work detached from
    // them. #serve returns the very client it was given, which lets the field keep the client's
    // own type.
    this.terminalViewer = this.#serve(
      term,
      new TerminalViewerChannel(senderOf(term), {
        onData: slots.onTerminalData.tell,
        onExit: slots.onTerminalExit.tell,
        onError: slots.onTerminalError.tell,
      }),
    );
    const procs = open('procs', RELIABLE);
    procs.addEventListener('open', () => slots.onToolChannelOpen.tell('procs'));
    this.procMgrViewer = this.#serve(
      procs,
      new ProcMgrViewerChannel(senderOf(procs), {
        onProcs: slots.onProcessList.tell,
        onSvcs: slots.onServiceList.tell,
        onOk: slots.onProcMgrOk.tell,
        onError: slots.onProcMgrError.tell,
      }),
    );
    this.#serve(open('clip', RELIABLE), new ClipboardImageReceiver(slots.onClipboardImage.tell));
    const annot = open('annot', RELIABLE);
    this.annotations = this.#serve(annot, new AnnotationChannel(annot, slots.onAnnotation.tell));
  }

  /**
   * A channel that is still connecting counts as alive, though not as open.
   */
  get isAlive(): boolean {
    return !['closing', 'closed'].includes(this.#hid.readyState);
  }

  get isOpen(): boolean {
    return this.#hid.readyState === 'open';
  }

  /** False when the control channel isn't open, or the message is too long for the host. */
  send(message: ViewerMessage): boolean {
    return this.sendText(JSON.stringify(message));
  }

  /** Calls back, if asked to, once the host has heard what was said last on the control channel. */
  close(whenHeard?: () => void): void {
    // The false has to be told before #isClosed is set, since #tellHid is silent afterwards. If
    // the channel never opened, nothing is told, because false is already the state.
    this.#tellHid(false);
    for (const client of this.#clients) client.dispose();
    this.#isClosed = true;
    if (whenHeard) closeWhenHeard(this.#hid, whenHeard);
    // Closing a data channel still lets its queued messages go out first, so a text sent just
    // before isn't cut off.
    for (const channel of this.#channels) channel.close();
  }

  #serve<Client extends ChannelClient>(channel: DataChannel, client: Client): Client {
    this.#clients.push(client);
    // The flag is read anew for each message, so a client falls silent the moment close() has run,
    // even if its channel still delivers. Bytes for a client without onBinary are ignored.
    serveChannel(channel, {
      onString: (text) => {
        if (!this.#isClosed) client.onString(text);
      },
      onBinary: (bytes) => {
        if (!this.#isClosed) client.onBinary?.(bytes);
      },
      dispose: () => client.dispose(),
    });
    return client;
  }

  #readHid(text: string): void {
    const message = readHostMessage(text);
    if (!message) return;
    try {
      this.#handle(message);
    } catch {
      // Whoever listens may fail; the session goes on.
    }
  }

  /**
   * The platform is kept here for later questions, results and endings go to the session's owner,
   * and whatever else the host reports goes straight to the callback slots.
   */
  #handle(message: HostMessage): void {
    switch (message.type) {
      case 'host_info':
        this.hostPlatform = message.platform;
        break;
      case 'telemetry_result':
      case 'run_script_result':
      case 'install_app_result':
      case 'inventory_report':
      case 'session_ended_by_host':
      case 'host:sharing-stopped':
        this.#onSessionMessage(message);
        break;
      default:
        tellHostReport(this.#slots, message);
    }
  }

  #tellHid(open: boolean): void {
    if (this.#isClosed || open === this.#hidIsOpen) return;
    // Stored before it is told: a listener that calls close() on hearing false finds the state
    // already false, and isn't told a second time.
    this.#hidIsOpen = open;
    this.#slots.onHidChannelState.tell(open);
  }
}
