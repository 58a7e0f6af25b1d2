// The phone's end of one viewer's session: it serves the channels that the viewer opens, and lets
// through only what the viewer's posture allows.
import { binaryOf } from '#/common/binary';
import { parseJson } from '#/common/json';
import type { ScreenSize } from '#/platform/input/RemoteControl';
import { attempt } from '#/platform/modules/attempt';
import type { DataChannel, IceCandidate } from '#/platform/webrtc/peerTypes';
import type { AnsweringConnection, MediaStream } from '#/platform/webrtc/webrtc';
import {
  type AnnotationMessage,
  parseAnnotationMessage,
  serializeAnnotation,
} from '#/webrtc/channels/annotations';
import type { ManualQuality, QualitySnapshot } from '#/webrtc/channels/hidMessages';
import { senderOf, serveChannel } from '#/webrtc/channels/serveChannel';
import type { HostSlots } from '../ground/HostSlots';
import { type HidEvent, HidGestureTranslator } from '../input/HidGestureTranslator';
import type { Emit } from '../link/hostSocket';
import type { AdaptedPeer } from '../quality/AdaptiveQuality';
import { bitrateForTier, fpsCapForTier, type Tiers } from '../quality/qualityLadder';
import { Allowance } from './Allowance';
import { AnsweringLink } from './AnsweringLink';
import {
  filesClipboardBlocked,
  type HostState,
  isAllowed,
  type PhoneMessage,
  type Posture,
  readViewerRequest,
  type ViewerRequest,
} from './peerMessages';
import { ServedFiles } from './ServedFiles';
import type { Visitor } from './Visitor';

/** Sound that would wait behind more than this is dropped: it could only come too late. */
const MAX_QUEUED_SOUND_BYTES = 256 * 1024;

/** More than any hand says in a second, even when a line that had stalled brings at once what was said
 * meanwhile. Keys and pointer don't count: a long text is typed at one go. */
const MAX_REMARKS_A_SECOND = 100;

/** Of any kind but a file's own bytes, on all channels: a tap on the phone waits behind whatever has
 * arrived before it. A text typed at one go takes two for each letter. */
const MAX_MESSAGES_IN_TEN_SECONDS = 60_000;

/** Viewers open eight. The library tells every one of them of every message. */
const MAX_CHANNELS = 16;

/** All that a peer knows of its host. What is only the owner's business goes straight to `owner`. */
export interface PeerHandlers {
  owner: HostSlots;
  emit: Emit;
  localVideoStream(): MediaStream | null;
  isCaptureLive(): boolean;
  /** Whether what viewers see is a screen that they may touch. */
  isTouchable(): boolean;
  replayState(): HostState[];
  screenSize(): ScreenSize | null;
  replayAnnotations(): AnnotationMessage[];
  isAppInBackground(): boolean;
  onConnected(): void;
  onClosed(): void;
  onPartielRecu(): void;
  onWatermark(identity: string | null): void;
  onAnnotation(message: AnnotationMessage): void;
  onQualityManual(): void;
}

export class MobileViewerPeer implements AdaptedPeer {
  readonly viewerId: string;
  manualLevel: ManualQuality = 'auto';
  isHudSubscribed = false;
  /** Its connection has failed, where a viewer who leaves closes its channels first. */
  hasLostLine = false;
  /** It was closed for flooding the phone with messages or channels. */
  isExpelled = false;
  readonly #visitor: Visitor;
  readonly #handlers: PeerHandlers;
  readonly #link: AnsweringLink;
  readonly #translator: HidGestureTranslator;
  readonly #channels = new Map<string, DataChannel>();
  #files: ServedFiles | null = null;
  readonly #remarks = new Allowance(MAX_REMARKS_A_SECOND, 1000);
  readonly #messages = new Allowance(MAX_MESSAGES_IN_TEN_SECONDS, 10_000);
  #channelCount = 0;
  /** "dismissed": told that sharing has stopped, and neither heard nor shown anything any more. */
  #stage: 'serving' | 'dismissed' | 'closed' = 'serving';

  constructor(visitor: Visitor, connection: AnsweringConnection, handlers: PeerHandlers) {
    const { viewerId } = visitor.request;
    this.viewerId = viewerId;
    this.#visitor = visitor;
    this.#handlers = handlers;
    this.#translator = new HidGestureTranslator(handlers.screenSize);
    this.#link = new AnsweringLink(connection, {
      capture: handlers.localVideoStream,
      sendAnswer: (sdp) => handlers.emit('sdp:answer', { sdp, hostId: viewerId }),
      sendCandidate: (candidate) =>
        handlers.emit('ice:candidate', { candidate, targetId: viewerId }),
      onConnected: handlers.onConnected,
      onEnded: () => {
        this.hasLostLine = true;
        this.close();
      },
      onChannel: (channel) => this.#take(channel),
      onVoice: (stream) => handlers.owner.onRemoteAudioStream.tell(viewerId, stream),
    });
  }

  // The connection.

  get isClosed(): boolean {
    return this.#stage === 'closed';
  }

  isConnected(): boolean {
    return this.#link.isUp;
  }

  async handleOffer(sdp: string): Promise<void> {
    await this.#link.answer(sdp);
    void this.setVideoLimits(bitrateForTier(0), fpsCapForTier(0));
  }

  addIceCandidate(candidate: IceCandidate): Promise<void> {
    return this.#link.addCandidate(candidate);
  }

  getSafetyCode(): Promise<string | null> {
    return this.#link.getSafetyCode();
  }

  /** Tells the viewer that sharing has stopped; a viewer who can't be told is closed at once. */
  dismiss(): void {
    if (this.#stage !== 'serving') return;
    if (!this.send({ type: 'host:sharing-stopped' })) {
      this.close();
      return;
    }
    this.#stage = 'dismissed';
    this.#files?.dispose();
    this.#link.fallSilent();
  }

  close(): void {
    if (this.isClosed) return;
    this.#stage = 'closed';
    for (const part of [...this.#channels.values(), this.#link]) void attempt(() => part.close());
    this.#channels.clear();
    this.#files?.dispose();
    this.#files = null;
    this.#handlers.owner.onRemoteAudioStream.tell(this.viewerId, null);
    this.#handlers.onClosed();
  }

  followApp(): void {
    this.#files?.followApp(this.#handlers.isAppInBackground());
  }

  // The picture.

  /** Sends the host's present capture in place of the one before. */
  async refreshVideoTrack(): Promise<void> {
    if (this.#stage !== 'serving') return;
    await this.#link.showCapture();
    this.followCapture();
  }

  /** The capture has died, or lives again. */
  followCapture(): void {
    this.#files?.followCapture();
  }

  async setVideoLimits(bitrateKbps: number, fpsCap: number): Promise<void> {
    await this.#link.videoSender?.setLimits(bitrateKbps, fpsCap);
  }

  collectVideoTxStats() {
    return this.#link.collectVideoTxStats();
  }

  // What the viewer is sent. Each does nothing while its channel isn't open.

  /** Gives whether it left. */
  send(message: PhoneMessage): boolean {
    if (message.type === 'clipboard' && filesClipboardBlocked(this.#visitor.posture)) return false;
    return this.#sendText('hid', JSON.stringify(message));
  }

  /** False for a text that is too long, null for a viewer who can't have any. */
  sendClipboard(text: string): boolean | null {
    if (!this.#openChannel('hid') || filesClipboardBlocked(this.#visitor.posture)) return null;
    return this.send({ type: 'clipboard', text });
  }

  sendQualitySnapshot(snapshot: Tiers & QualitySnapshot): void {
    this.send({ type: 'quality_snapshot', ...snapshot });
  }

  sendAnnotation(text: string): void {
    this.#sendText('annot', text);
  }

  sendAudioPacket(packet: ArrayBuffer): void {
    const channel = this.#openChannel('audio');
    if (!channel || channel.bufferedAmount > MAX_QUEUED_SOUND_BYTES) return;
    void attempt(() => channel.send(packet));
  }

  get hidBufferedAmount(): number {
    const hid = this.#channels.get('hid');
    return hid?.readyState === 'open' ? hid.bufferedAmount : 0;
  }

  #sendText(label: string, text: string): boolean {
    const channel = this.#openChannel(label);
    return channel !== undefined && senderOf(channel)(text);
  }

  #openChannel(label: string): DataChannel | undefined {
    const channel = this.#channels.get(label);
    return this.#stage === 'serving' && channel?.readyState === 'open' ? channel : undefined;
  }

  // What the viewer sends.

  #take(channel: DataChannel): void {
    const { label } = channel;
    this.#channelCount += 1;
    if (this.#channelCount > MAX_CHANNELS) {
      this.#expel();
      return;
    }
    channel.addEventListener('message', ({ data }) => {
      const isPieceOfFile = (binaryOf(data)?.length ?? 0) >= 1024;
      if (!isPieceOfFile && !this.#messages.spend()) this.#expel();
    });
    // Channels that a phone has no use for end with the connection.
    if (!['hid', 'audio', 'video', 'file', 'annot'].includes(label)) return;
    if (this.#stage !== 'serving' || this.#channels.has(label)) return;
    this.#channels.set(label, channel);
    if (label === 'hid') {
      this.#listen(
        channel,
        () => this.#greet(),
        (text) => this.#hear(text),
      );
      // A viewer that leaves closes its channels long before its silence shows in the connection.
      channel.addEventListener('close', () => this.close());
    } else if (label === 'annot') {
      this.#listen(
        channel,
        () => this.#replayAnnotations(),
        (text) => this.#hearAnnotation(text),
      );
    } else if (label === 'file') {
      const files = new ServedFiles(channel, {
        name: this.#visitor.name,
        isBlocked: () => filesClipboardBlocked(this.#visitor.posture),
        isSeeing: this.#handlers.isCaptureLive,
        onPartielRecu: this.#handlers.onPartielRecu,
      });
      this.#files = serveChannel(channel, files);
      this.followApp();
    }
  }

  /** A channel may arrive open and still announce that it opens. */
  #listen(channel: DataChannel, onOpen: () => void, onText: (text: string) => void): void {
    let wasOpen = false;
    const opened = () => {
      if (wasOpen || channel.readyState !== 'open') return;
      wasOpen = true;
      onOpen();
    };
    channel.addEventListener('open', opened);
    channel.addEventListener('message', ({ data }) => {
      if (typeof data === 'string' && this.#stage === 'serving') onText(data);
    });
    opened();
  }

  #greet(): void {
    this.send({ type: 'host_info', platform: 'android' });
    this.send({ type: 'host_auto_accept', enabled: !this.#visitor.isAttended });
    for (const state of this.#handlers.replayState()) this.send(state);
    this.send({ type: 'posture_state', ...this.#visitor.posture });
  }

  #replayAnnotations(): void {
    for (const annotation of this.#handlers.replayAnnotations()) {
      this.sendAnnotation(serializeAnnotation(annotation));
    }
  }

  /** Whatever name it carries, it is this viewer's. */
  #hearAnnotation(text: string): void {
    const annotation = parseAnnotationMessage(parseJson(text));
    if (annotation) this.#handlers.onAnnotation({ ...annotation, viewerId: this.viewerId });
  }

  #hear(text: string): void {
    const request = readViewerRequest(text);
    if (!request) return;
    if (request.type === 'hid') this.#follow(request.event);
    else if (!this.#remarks.spend()) this.#expel();
    else if (isAllowed(request, this.#rights)) this.#obey(request);
  }

  #expel(): void {
    if (this.isClosed) return;
    console.warn('[MVMobileHost] viewer écarté : trop de messages ou de canaux', this.viewerId);
    this.isExpelled = true;
    this.close();
  }

  /** Nobody acts on a phone without seeing it: its user, who may just have ended the capture by
   * Android's own means, takes it to be left alone. */
  get #rights(): Posture {
    const { posture } = this.#visitor;
    return this.#handlers.isCaptureLive() ? posture : { ...posture, viewOnly: true };
  }

  /** Whether the phone does now what this viewer's fingers and keys ask for. Nobody else decides it. */
  obeysInput(): boolean {
    return this.#stage === 'serving' && !this.#rights.viewOnly && this.#handlers.isTouchable();
  }

  #follow(event: HidEvent): void {
    const gesture = this.#translator.handle(event);
    if (!this.obeysInput()) this.#translator.letGo();
    else if (gesture) this.#handlers.owner.onGesture.tell(gesture, this.viewerId);
  }

  #obey(request: Exclude<ViewerRequest, { type: 'hid' }>): void {
    const { viewerId } = this;
    const { owner } = this.#handlers;
    switch (request.type) {
      case 'view_only':
        this.#changePosture({ viewOnly: request.on });
        owner.onViewOnly.tell(viewerId, request.on);
        break;
      case 'perm_level':
        this.#changePosture({ permLevel: request.level });
        owner.onPermLevel.tell(viewerId, request.level);
        break;
      case 'quality_hud':
        this.isHudSubscribed = request.on;
        break;
      case 'quality_manual':
        this.manualLevel = request.level;
        this.#handlers.onQualityManual();
        break;
      case 'watermark':
        this.#handlers.onWatermark(request.identity);
        break;
      case 'mic_state':
        owner.onMicState.tell(viewerId, request.on);
        break;
      case 'black_screen':
        owner.onBlackScreen.tell(request.on);
        break;
      case 'torch':
        owner.onTorch.tell(request.on);
        break;
      case 'android_action':
        if (this.obeysInput()) owner.onAndroidAction.tell(request.action, viewerId);
        break;
      case 'chat':
        owner.onChatMessage.tell(viewerId, request.text);
        break;
      case 'clipboard':
        owner.onClipboardMessage.tell(request.text);
        break;
      case 'collect_telemetry':
        owner.onCollectTelemetry.tell(viewerId, request.requestId);
        break;
      case 'run_approved_script':
        owner.onRunScript.tell(viewerId, request.requestId, request.shell, request.script);
        break;
    }
  }

  #changePosture(change: Partial<Posture>): void {
    const posture = { ...this.#visitor.posture, ...change };
    this.#visitor.posture = posture;
    this.#files?.followPosture();
    this.send({ type: 'posture_state', ...posture });
  }
}
