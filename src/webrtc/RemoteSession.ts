// One session with one remote device: asks for it, follows what the signalling server says about it,
// and keeps it up until somebody ends it.
import { Timer } from '#/common/Timer';
import type {
  AudioCapture,
  IceCandidate,
  IceServer,
  PeerConfiguration,
} from '#/platform/webrtc/peerTypes';
import type { PeerConnection } from '#/platform/webrtc/webrtc';
import type { CallbackSlots, ConnectionStatus } from './CallbackSlots';
import type { ToolReply } from './channels/hidMessages';
import type { SessionMessage } from './hostReports';
import { MicUplink } from './microphone/MicUplink';
import { PeerLink } from './peer/PeerLink';
import { QualityPoll } from './quality/QualityPoll';
import { type Reconnectable, Reconnection } from './reconnection/Reconnection';
import { SessionChannels } from './SessionChannels';
import { Approval } from './signalling/Approval';
import { refusalOf } from './signalling/refusalOf';
import { Signalling } from './signalling/Signalling';
import type { Signal } from './signalling/signals';
import type { openSignallingSocket } from './signalling/socket';

const AWAITING_DECISION_GRACE_MS = 1500;

export type TokenKind = 'guest' | 'unattended';

export type SessionRequest = {
  remoteClientId: string;
  token: string | null;
  tokenKind: TokenKind;
  toolsOnly: boolean;
  av1: boolean;
};

/** The world outside a session. */
export type SessionEnv = {
  openSocket: typeof openSignallingSocket;
  createPeerConnection: (configuration: PeerConfiguration) => PeerConnection;
  captureMicrophone: () => Promise<AudioCapture>;
};

type ToolRequests = { handleMessage(reply: ToolReply): boolean; cancelAll(): void };

export class RemoteSession implements Reconnectable {
  readonly signalling: Signalling;
  readonly microphone: MicUplink;
  readonly quality: QualityPoll;
  allowAudioSend = true;
  muteMicrophone: ((muted: boolean) => void) | undefined;
  readonly #localClientId: string;
  readonly #env: SessionEnv;
  readonly #slots: CallbackSlots;
  readonly #tools: readonly ToolRequests[];
  readonly #reconnection = new Reconnection(this);
  readonly #decision = new Timer();
  readonly #approval = new Approval();
  #iceServers: IceServer[];
  #request: SessionRequest | null = null;
  #link: PeerLink | null = null;
  #channels: SessionChannels | null = null;
  /** What the remote device found out about its addresses before its answer could be applied. */
  #candidates: IceCandidate[] = [];
  #isEndedByHost = false;
  #isEstablished = false;
  #isSuspended = false;
  /** Whether an answer to the first request can still reach this viewer. */
  #canHearAnswer = () => false;

  constructor(
    localClientId: string,
    iceServers: IceServer[],
    slots: CallbackSlots,
    tools: readonly ToolRequests[],
    env: SessionEnv,
  ) {
    this.#localClientId = localClientId;
    this.#iceServers = iceServers;
    this.#slots = slots;
    this.#tools = tools;
    this.#env = env;
    this.signalling = new Signalling(localClientId, env.openSocket, (signal) => this.#hear(signal));
    this.microphone = new MicUplink(env.captureMicrophone);
    this.quality = new QualityPoll(slots.onQuality);
  }

  get channels(): SessionChannels | null {
    return this.#channels;
  }

  get link(): PeerLink | null {
    return this.#link;
  }

  async request(request: SessionRequest): Promise<void> {
    this.#reconnection.reset();
    this.#decision.stop();
    this.#tearDown();
    this.#request = request;
    this.#approval.end();
    this.#isEndedByHost = false;
    this.#isEstablished = false;
    this.report('connecting');
    if (this.#request !== request) return;
    await this.#connect(request).offer((sdp) => {
      this.#ask(request, sdp);
      this.#canHearAnswer = this.signalling.watchLine();
      this.#decision.start(AWAITING_DECISION_GRACE_MS, this.#slots.onAwaitingHostDecision.tell);
    });
  }

  /** The same request once more, from the beginning. */
  async retry(): Promise<void> {
    if (this.#request) await this.request(this.#request);
  }

  useServers(iceServers: IceServer[]): void {
    this.#iceServers = iceServers;
    this.#link?.useServers(iceServers);
  }

  suspend(): void {
    if (this.#isSuspended) return;
    this.#isSuspended = true;
    this.quality.stop();
    this.#reconnection.endStep();
  }

  resume(): void {
    if (!this.#isSuspended) return;
    this.#isSuspended = false;
    if (this.#link && this.isUp()) this.quality.start(this.#link.connection);
    else if (this.#request && !this.#isHostDeciding()) this.#reconnection.next();
  }

  end(): void {
    const remote = this.#request?.remoteClientId;
    if (remote !== undefined) this.signalling.send('session:end', { peerId: remote });
    this.#cleanUp();
    this.signalling.close();
  }

  // What the reconnection asks for.

  standing(): 'open' | 'held' | 'ended' {
    if (this.#isSuspended || this.#approval.isPending || !this.#request) return 'held';
    return this.#isEndedByHost ? 'ended' : 'open';
  }

  /** A host that has left closes its channels well before its silence shows in the connection. */
  isUp(): boolean {
    return this.#link?.isUp === true && this.#channels?.isAlive === true;
  }

  async restartIce(isCurrent: () => boolean): Promise<boolean> {
    const request = this.#request;
    if (!this.#link || !request || this.signalling.isDown) return false;
    await this.#link.offer((sdp) => {
      if (!isCurrent()) return;
      this.signalling.send('sdp:offer', { sdp, clientId: request.remoteClientId });
    }, true);
    return true;
  }

  async requestAgain(isCurrent: () => boolean): Promise<void> {
    const request = this.#request;
    if (!request) return;
    this.#tearDown();
    if (!isCurrent()) return;
    await this.#connect(request).offer((sdp) => {
      if (isCurrent()) this.#ask(request, sdp);
    });
  }

  waitForSignalling(budgetMs: number, isCurrent: () => boolean) {
    return this.signalling.attendreSignalisation(budgetMs, isCurrent);
  }

  cancelWaits(): void {
    this.signalling.annulerAttentesReprise();
  }

  report(
    status: ConnectionStatus['status'],
    peerId: string | null = this.#request?.remoteClientId ?? null,
  ): void {
    this.#slots.onStateChange.tell({ status, peerId });
  }

  onUp(): void {
    this.#isEstablished = true;
    this.#reconnection.reset();
    this.report('connected');
    if (this.#link && !this.#isSuspended) this.quality.start(this.#link.connection);
  }

  // The peer connection.

  #connect(request: SessionRequest): PeerLink {
    const link = new PeerLink(this.#env.createPeerConnection, {
      iceServers: this.#iceServers,
      preferAv1: request.av1,
      allowAudioSend: this.allowAudioSend,
      sendCandidate: (candidate) => {
        const targetId = request.remoteClientId;
        this.signalling.send('ice:candidate', { candidate, targetId });
      },
      onState: (state) => {
        if (state === 'connected') this.onUp();
        else if (state === 'failed' || state === 'disconnected') this.#onDrop();
      },
      onVideoTrack: this.#slots.onRemoteVideoTrack.tell,
    });
    this.#link = link;
    this.microphone.attach(link.audioSender);
    this.#channels = new SessionChannels(link.connection, this.#slots, (message) =>
      this.#onSessionMessage(message),
    );
    return link;
  }

  #onDrop(): void {
    this.quality.stop();
    this.#reconnection.next();
  }

  #tearDown(): void {
    this.#candidates = [];
    const link = this.#link;
    const channels = this.#channels;
    if (!link) return;
    // Whoever hears the channels close may end the session right away.
    this.#link = null;
    this.#channels = null;
    this.quality.stop();
    this.microphone.attach(null);
    this.muteMicrophone?.(true);
    for (const tool of this.#tools) tool.cancelAll();
    channels?.close();
    link.close();
    this.signalling.forgetUnsent();
  }

  #cleanUp(): void {
    this.quality.forgetFps();
    this.#decision.stop();
    this.#approval.end();
    this.#reconnection.reset();
    this.signalling.unwatch();
    this.#request = null;
    this.#tearDown();
  }

  #ask(request: SessionRequest, sdp: string): void {
    const { remoteClientId, toolsOnly, tokenKind } = request;
    const token = request.token || undefined;
    this.signalling.watch(remoteClientId);
    this.signalling.send('connection:request', {
      hostId: this.#localClientId,
      clientId: remoteClientId,
      mode: 'control',
      sdp,
      offerRefresh: true,
      toolsOnly: toolsOnly || undefined,
      guestToken: tokenKind === 'guest' ? token : undefined,
      unattendedToken: tokenKind === 'guest' ? undefined : token,
    });
  }

  #isHostDeciding(): boolean {
    const isUnanswered = !this.#isEstablished && this.#link?.awaitsAnswer === true;
    return isUnanswered && !this.#reconnection.hasBegun && this.#canHearAnswer();
  }

  // What the host and the server say.

  #onSessionMessage(message: SessionMessage): void {
    switch (message.type) {
      case 'session_ended_by_host':
        this.#isEndedByHost = true;
        this.#slots.onEndedByHost.tell();
        break;
      case 'host:sharing-stopped':
        this.#fail(this.#slots.onSharingStopped.tell);
        break;
      default:
        for (const tool of this.#tools) if (tool.handleMessage(message)) return;
    }
  }

  /** Says why, ends everything, and reports it once. */
  #fail(tellWhy?: () => void): void {
    const remote = this.#request?.remoteClientId ?? null;
    tellWhy?.();
    this.#cleanUp();
    this.report('failed', remote);
  }

  #hear(signal: Signal): void {
    const slots = this.#slots;
    const remote = this.#request?.remoteClientId;
    if (signal.event === 'ice:candidate') {
      if (signal.fromId === undefined || signal.fromId === remote) this.#take(signal.candidate);
      return;
    }
    // Without a request there is nothing that could be answered, refused or ended.
    if (remote === undefined) return;
    switch (signal.event) {
      case 'connection:response':
        if (signal.accepted) this.#decision.stop();
        break;
      case 'sdp:answer':
        if (signal.fromId === undefined || signal.fromId === remote) void this.#answer(signal.sdp);
        break;
      case 'connection:refused':
        this.#fail(() => slots.onConnectionRefused.tell(signal.reason));
        break;
      case 'connection:error':
        console.warn('[WebRTC] connection error:', signal.code, signal.error);
        this.#onError(signal.code);
        break;
      case 'capture:reauth':
        if (signal.clientId !== undefined && signal.clientId !== remote) return;
        slots.onCaptureReauth.tell(signal.pending, signal.reason);
        break;
      case 'connection:sent':
        if (!signal.pendingApproval) return;
        this.#approval.begin(signal.requestId);
        this.#decision.stop();
        this.#reconnection.reset();
        slots.onApprovalPending.tell();
        break;
      case 'connection:approved-by-admin':
        if (!this.#approval.isMeantBy(signal.requestId)) return;
        this.#approval.end();
        slots.onApprovalApproved.tell();
        break;
      case 'connection:rejected-by-admin':
        if (!this.#approval.isMeantBy(signal.requestId)) return;
        this.#fail(() => slots.onApprovalRejected.tell(signal.reason));
        break;
      case 'connection:expired':
        if (this.#approval.isMeantBy(signal.requestId)) this.#fail(slots.onApprovalExpired.tell);
        break;
      case 'connection:offer-refresh':
        void this.#approval.refreshOffer(signal.requestId, this.#link, (refreshed) => {
          this.signalling.send('connection:offer-refreshed', refreshed);
        });
        break;
      case 'session:ended':
        this.#cleanUp();
        this.report('disconnected');
        break;
      case 'session:terminated':
        this.#fail(() => slots.onSessionTerminated.tell(signal.reason));
        break;
      case 'client:offline':
        if (signal.clientId !== remote) return;
        if (!this.#isEstablishedGuestSession()) this.#reconnection.next();
        else if (!this.isUp()) this.#fail(slots.onGuestEnded.tell);
        break;
      case 'host:superseded':
        if (signal.clientId !== remote || this.#reconnection.isInFlight) return;
        if (this.standing() === 'open') this.#reconnection.startOver();
        break;
    }
  }

  #onError(code: string | undefined): void {
    const slots = this.#slots;
    const refusal = refusalOf(code);
    if (code === 'guest_denied' && this.#isEstablishedGuestSession()) {
      this.#fail(slots.onGuestEnded.tell);
    } else if (refusal) {
      this.#fail(slots[refusal].tell);
    } else if (this.#reconnection.hasBegun) {
      this.#reconnection.attemptRefused();
    } else {
      this.#fail();
    }
  }

  #isEstablishedGuestSession(): boolean {
    return this.#request?.tokenKind === 'guest' && this.#isEstablished;
  }

  async #answer(sdp: string): Promise<void> {
    const link = this.#link;
    this.#decision.stop();
    if (!link || !(await link.answer(sdp))) return;
    for (const candidate of this.#candidates.splice(0)) await link.addCandidate(candidate);
  }

  #take(candidate: IceCandidate): void {
    if (this.#link?.takesCandidates) void this.#link.addCandidate(candidate);
    else this.#candidates.push(candidate);
  }
}
