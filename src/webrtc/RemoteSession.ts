// One session with one remote device: asks for it, and follows what the device and the signalling server
// say about it. Whether it is up is for `Liveness` to say.
import type { IceServer } from '#/platform/webrtc/peerTypes';
import type { CallbackSlots, ConnectionStatus } from './CallbackSlots';
import { CurrentPeer, type PeerEnv } from './CurrentPeer';
import type { ToolReply } from './channels/hidMessages';
import { lastWords } from './farewell';
import { ViewerFiles } from './files/ViewerFiles';
import type { SessionMessage } from './hostReports';
import { Liveness, type LiveSession } from './Liveness';
import type { PeerLink } from './peer/PeerLink';
import { Approval } from './signalling/Approval';
import { refusalOf } from './signalling/refusalOf';
import { Signalling, type TokenSource } from './signalling/Signalling';
import type { Signal } from './signalling/signals';
import type { openSignallingSocket } from './signalling/socket';

export type TokenKind = 'guest' | 'unattended';

type SessionRequest = {
  remoteClientId: string;
  token: string | null;
  tokenKind: TokenKind;
  toolsOnly: boolean;
  av1: boolean;
};

/** The world outside a session. */
export type SessionEnv = PeerEnv & { openSocket: typeof openSignallingSocket };

type ToolRequests = { handleMessage(reply: ToolReply): boolean; cancelAll(): void };

export class RemoteSession implements LiveSession {
  readonly signalling: Signalling;
  readonly peer: CurrentPeer;
  readonly files = new ViewerFiles();
  readonly #localClientId: string;
  readonly #slots: CallbackSlots;
  readonly #tools: readonly ToolRequests[];
  readonly #liveness = new Liveness(this);
  readonly #approval = new Approval();
  #request: SessionRequest | null = null;
  /** Whether the host's answer to the latest request can still reach this viewer. Not once the line was
   * down since, or the host that heard the request has gone. */
  #canHearAnswer = () => true;
  /** The host has said yes since somebody last asked for it: that it is away for a moment ends nothing. */
  #wasAccepted = false;
  #hasEnded = false;

  constructor(
    localClientId: string,
    iceServers: IceServer[],
    slots: CallbackSlots,
    tools: readonly ToolRequests[],
    env: SessionEnv,
  ) {
    this.#localClientId = localClientId;
    this.#slots = slots;
    this.#tools = tools;
    this.peer = new CurrentPeer(iceServers, slots, env);
    this.signalling = new Signalling(localClientId, env.openSocket, {
      onSignal: (signal) => this.#hear(signal),
      onLine: () => this.#liveness.onLineBack(),
    });
  }

  async connect(address: string, token: TokenSource): Promise<void> {
    const ofTheLastSession = lastWords();
    if (ofTheLastSession) await ofTheLastSession;
    if (this.#hasEnded) throw new Error('The session has ended.');
    await this.signalling.connect(address, token);
  }

  async request(request: SessionRequest): Promise<void> {
    this.#liveness.end();
    this.#tearDownPeerConnection();
    this.#request = request;
    this.#wasAccepted = false;
    this.#liveness.begin();
    if (this.#request !== request) return;
    await this.#connect(request).offer((sdp) => {
      this.#ask(request, sdp);
      this.#approval.awaitHost(this.#slots.onAwaitingHostDecision.tell);
    });
  }

  /** The same request once more, from the beginning. */
  async retry(): Promise<void> {
    if (this.#request) await this.request(this.#request);
  }

  suspend(): void {
    this.files.setInBackground(true);
    this.#liveness.suspend();
  }

  resume(): void {
    this.files.setInBackground(false);
    this.#liveness.resume();
  }

  /** The host was told to restart, and may be away for long. */
  awaitRestart(): void {
    this.#liveness.awaitRestart();
  }

  /** From this call on nothing is heard or done. The line stays a moment longer, for the last words. */
  end(): void {
    if (this.#hasEnded) return;
    this.#hasEnded = true;
    this.files.leave();
    const remote = this.#request?.remoteClientId;
    const hangUp = () => {
      if (remote !== undefined) this.signalling.send('session:end', { peerId: remote });
      this.signalling.unwatch();
      this.signalling.close();
    };
    // In the background, where nothing is held down any more, nobody would count the time.
    const canSpeak = this.carries() && !this.#liveness.isSuspended;
    this.#cleanUp(canSpeak ? hangUp : undefined);
    if (!canSpeak) hangUp();
  }

  // What `Liveness` asks for.

  carries(): boolean {
    return this.peer.carries();
  }

  isOnHold(): boolean {
    return this.#approval.isPending;
  }

  answer(): 'awaited' | 'lost' | 'heard' {
    if (this.peer.link?.wasAnswered) return 'heard';
    return this.isOnHold() || this.#canHearAnswer() ? 'awaited' : 'lost';
  }

  askAgain(): void {
    this.retry().catch((error: unknown) => {
      console.warn('[WebRTC] the request could not be repeated:', error);
      this.#fail();
    });
  }

  async restartIce(isCurrent: () => boolean): Promise<boolean> {
    const request = this.#request;
    const { link, channels } = this.peer;
    // An answer that is still to come would not fit a second offer.
    if (!link?.wasAnswered || !request || this.signalling.isDown) return false;
    // No new road opens a closed channel again.
    if (!channels?.isAlive) return false;
    await link.offer((sdp) => {
      if (!isCurrent()) return;
      this.signalling.send('sdp:offer', { sdp, clientId: request.remoteClientId });
    }, true);
    return true;
  }

  async requestAgain(isCurrent: () => boolean): Promise<void> {
    const request = this.#request;
    if (!request) return;
    this.#tearDownPeerConnection();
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

  announce(
    status: ConnectionStatus['status'],
    peerId: string | null = this.#request?.remoteClientId ?? null,
  ): void {
    this.files.follow(status);
    // When all attempts are used up, the connection itself is still there, and nobody would close it.
    if (status === 'failed') this.#owesNoAnswer();
    this.#slots.onStateChange.tell({ status, peerId });
  }

  watchQuality(on: boolean): void {
    this.peer.watchQuality(on);
  }

  // The peer connection.

  #connect(request: SessionRequest): PeerLink {
    const targetId = request.remoteClientId;
    const link = this.peer.open(request.av1, {
      sendCandidate: (candidate) => this.signalling.send('ice:candidate', { candidate, targetId }),
      onChange: () => this.#liveness.onLinkChange(),
      onOfferOutdated: () => this.#offerNewRoads(link),
      onMessage: (message) => this.#onSessionMessage(message),
      serveFiles: (channel) => this.files.serve(channel, targetId),
    });
    return link;
  }

  /** A computer reads another offer. A phone reads none outside a request, and lets in unasked whoever it has
   * just let in; an administrator would have to decide again. */
  #offerNewRoads(link: PeerLink): void {
    if (!this.#liveness.mayTry() || this.#liveness.reconnection.hasBegun) return;
    if (link.promisesPicture && this.#approval.wasNeeded) return;
    const request = this.#request;
    const isCurrent = () => request === this.#request;
    const asked = link.promisesPicture ? this.requestAgain(isCurrent) : this.restartIce(isCurrent);
    asked.catch((error: unknown) => {
      console.warn('[WebRTC] no new roads looked for:', error);
      if (isCurrent()) this.#liveness.onLinkChange();
    });
  }

  #tearDownPeerConnection(whenHeard?: () => void): void {
    this.#approval.end();
    this.#canHearAnswer = () => true;
    this.#owesNoAnswer();
    this.peer.close(whenHeard);
    this.signalling.forgetUnsent();
  }

  #owesNoAnswer(): void {
    for (const tool of this.#tools) tool.cancelAll();
  }

  #cleanUp(whenHeard?: () => void): void {
    this.peer.quality.forgetFps();
    this.#liveness.end();
    if (!this.#hasEnded) this.signalling.unwatch();
    this.#request = null;
    this.#tearDownPeerConnection(whenHeard);
  }

  #ask(request: SessionRequest, sdp: string): void {
    const { remoteClientId, toolsOnly, tokenKind } = request;
    const token = request.token || undefined;
    this.#canHearAnswer = this.signalling.watchLine();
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

  // What the host and the server say.

  #onSessionMessage(message: SessionMessage): void {
    switch (message.type) {
      case 'hung_up':
        this.#liveness.onLinkChange();
        break;
      // The host is believed at once, though its line may last a moment longer.
      case 'session_ended_by_host':
        this.#liveness.end();
        this.#slots.onEndedByHost.tell();
        this.#tearDownPeerConnection();
        this.announce('failed');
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
    this.announce('failed', remote);
  }

  #hear(signal: Signal): void {
    const slots = this.#slots;
    const remote = this.#request?.remoteClientId;
    // Without a request there is nothing that could be answered, refused or ended.
    if (remote === undefined) return;
    switch (signal.event) {
      case 'connection:response':
        if (signal.accepted && !this.#approval.isPassedOver) this.#approval.end();
        break;
      case 'sdp:answer':
        if (this.#approval.isPassedOver) return;
        this.#approval.end();
        this.#wasAccepted = true;
        void this.peer.link?.answer(signal.sdp);
        break;
      case 'ice:candidate':
        void this.peer.link?.addCandidate(signal.candidate);
        break;
      case 'connection:refused':
        // It comes late, from a device that was asked before this one.
        if (this.#liveness.isUp()) return;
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
        if (!signal.pendingApproval || this.peer.link?.wasAnswered) return;
        this.#approval.awaitAdministrator(signal.requestId);
        this.#liveness.reconnection.reset();
        slots.onApprovalPending.tell();
        break;
      case 'connection:approved-by-admin':
        if (!this.#isDecision(signal.requestId)) {
          this.#approval.passOver();
          return;
        }
        this.#approval.end();
        this.#canHearAnswer = this.signalling.watchLine();
        slots.onApprovalApproved.tell();
        break;
      case 'connection:rejected-by-admin':
        if (!this.#isDecision(signal.requestId)) return;
        this.#fail(() => slots.onApprovalRejected.tell(signal.reason));
        break;
      case 'connection:expired':
        if (this.#isDecision(signal.requestId)) this.#fail(slots.onApprovalExpired.tell);
        break;
      case 'connection:offer-refresh':
        void this.#approval.refreshOffer(signal.requestId, this.peer.link, (refreshed) => {
          this.signalling.send('connection:offer-refreshed', refreshed);
        });
        break;
      case 'session:ended':
        this.#cleanUp();
        this.announce('disconnected');
        break;
      case 'session:terminated':
        this.#fail(() => slots.onSessionTerminated.tell(signal.reason));
        break;
      case 'client:offline':
        if (signal.clientId !== remote) return;
        this.#canHearAnswer = () => false;
        if (!this.#isEstablishedGuestSession()) this.#liveness.reconnection.scheduleNextReconnect();
        else if (!this.#liveness.isUp()) this.#fail(slots.onGuestEnded.tell);
        break;
      case 'host:superseded':
        if (signal.clientId !== remote) return;
        this.#canHearAnswer = () => false;
        this.#liveness.onHostReplaced();
        break;
    }
  }

  /** Whether an administrator's word is about the latest request. They have none on one that the host has
   * answered; an earlier one may still lie with them. */
  #isDecision(requestId: string | undefined): boolean {
    return !this.peer.link?.wasAnswered && this.#approval.isMeantBy(requestId);
  }

  #onError(code: string | undefined): void {
    const slots = this.#slots;
    // Too many requests are the app's own doing once the host has accepted: it asks again, later.
    const isTooSoon = this.#wasAccepted && code === 'solicitation_rate_limited';
    const refusal = isTooSoon ? undefined : refusalOf(code);
    if (code === 'guest_denied' && this.#isEstablishedGuestSession()) {
      this.#fail(slots.onGuestEnded.tell);
    } else if (refusal) {
      this.#fail(slots[refusal].tell);
    } else if (this.#liveness.reconnection.hasBegun) {
      this.#liveness.reconnection.attemptRefused();
    } else if (!this.#wasAccepted) {
      this.#fail();
    } else if (!this.#liveness.isUp()) {
      this.#canHearAnswer = () => false;
      this.#liveness.onLinkChange();
    }
  }

  #isEstablishedGuestSession(): boolean {
    return this.#request?.tokenKind === 'guest' && this.#liveness.wasUp;
  }
}
