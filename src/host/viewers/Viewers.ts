// Who is on this phone, and who is on the way: one record a person. Every peer is made here and is listed
// until it closes, so nothing lives that a stop would miss.
import { discardPartialsOf } from '#/files/phone/partialFiles';
import type { AnsweringConnection, MediaStream } from '#/platform/webrtc/webrtc';
import { auditSessionClose, auditSessionOpen } from '../audit/sessionAudit';
import type { HostSlots, HostViewerEvent } from '../ground/HostSlots';
import type { Emit } from '../link/hostSocket';
import { AdaptiveQuality } from '../quality/AdaptiveQuality';
import type { ConnectionRequest } from './ConnectionRequest';
import { MobileViewerPeer, type PeerHandlers } from './MobileViewerPeer';
import { SharedState } from './SharedState';
import { REMEMBERED_ON_LOST_LINE_MS, Visitor } from './Visitor';

interface Surroundings {
  emit: Emit;
  connect(): AnsweringConnection;
}

export class Viewers {
  readonly shared: SharedState;
  readonly quality = new AdaptiveQuality();
  localVideoStream: MediaStream | null = null;
  appBackgrounded = false;
  /** Whoever asked last comes last. */
  readonly #people = new Set<Visitor>();
  #isIdle = true;
  readonly #owner: HostSlots;
  readonly #host: Surroundings;

  constructor(owner: HostSlots, host: Surroundings) {
    this.#owner = owner;
    this.#host = host;
    this.shared = new SharedState(owner, this);
  }

  // Who is where.

  /** A copy, for whoever changes the list as they go. */
  all(): Visitor[] {
    return [...this.#people];
  }

  at(...stages: Visitor['stage'][]): Visitor[] {
    return this.all().filter(({ stage }) => stages.includes(stage));
  }

  has(visitor: Visitor): boolean {
    return this.#people.has(visitor);
  }

  /** Whoever asked last under this viewer's ID, and hasn't gone. */
  newestAs(viewerId: string | undefined): Visitor | undefined {
    return this.all().findLast(
      ({ stage, request }) => stage !== 'gone' && request.viewerId === viewerId,
    );
  }

  /** The peers that live, connected or not yet. */
  peers(): MobileViewerPeer[] {
    return this.all().flatMap(({ peer }) => peer ?? []);
  }

  peerOf(viewerId: string): MobileViewerPeer | undefined {
    return this.peers().find((peer) => peer.viewerId === viewerId);
  }

  /** The viewers that the user is shown. */
  shown(): Visitor[] {
    return this.all().filter(({ isShown }) => isShown);
  }

  isCaptureLive(): boolean {
    const [track] = this.localVideoStream?.getVideoTracks() ?? [];
    return track?.readyState === 'live';
  }

  /** Nobody is in or on the way in. */
  get isIdle(): boolean {
    return this.#isIdle;
  }

  // How they get on.

  /** Puts a request in the place of all that its person did here before. */
  receive(request: ConnectionRequest, before: Visitor | undefined): Visitor {
    const visitor = new Visitor(request, before);
    this.#people.add(visitor);
    if (before) this.#people.delete(before);
    before?.peer?.close();
    // Whoever is welcome is expected at once, and the capture need not rest in between.
    if (!before?.isWelcome) this.#tellIfIdle();
    return visitor;
  }

  /** This one may come in, and nobody else is to be reached under its ID any more. */
  expect(visitor: Visitor): void {
    visitor.stage = 'awaitsCapture';
    visitor.isStalled = false;
    for (const other of this.all()) {
      const isReplaced = other !== visitor && other.request.viewerId === visitor.request.viewerId;
      if (isReplaced && other.stage !== 'gone') this.end(other);
    }
    this.#tellIfIdle();
  }

  open(visitor: Visitor): MobileViewerPeer {
    visitor.stage = 'comingUp';
    const handlers = this.#buildHandlers(visitor);
    visitor.peer = new MobileViewerPeer(visitor, this.#host.connect(), handlers);
    return visitor.peer;
  }

  /** Its last connection is no more, and no new one comes for now. */
  leave(visitor: Visitor): void {
    const { isShown, peer, request } = visitor;
    const { viewerId, requesterEmail } = request;
    const owner = this.#owner;
    if (isShown || peer) owner.onSafetyCode.tell({ viewerId, code: null, requesterEmail });
    if (!isShown) return;
    visitor.isShown = false;
    visitor.hasBeenIn = true;
    if (peer?.isExpelled) visitor.pass = null;
    this.shared.forgetViewer(viewerId);
    void auditSessionClose(viewerId);
    owner.onViewerEvent.tell(eventOf('left', visitor));
    owner.onViewersChanged.tell(this.shown().length);
    if (this.shown().length === 0) this.#lastHasLeft();
  }

  /** However far it has come. Whoever was in, or about to be, is remembered for a while. */
  end(visitor: Visitor): void {
    if (!this.#people.delete(visitor)) return;
    visitor.peer?.close();
    this.leave(visitor);
    const { stage, hasBeenIn, peer } = visitor;
    if (stage === 'gone') {
      this.#forgetUploads(visitor);
    } else if (hasBeenIn || stage === 'comingUp') {
      const memory = new Visitor({ ...visitor.request, sdp: '' }, visitor);
      memory.stage = 'gone';
      if (stage === 'comingUp' || peer?.hasLostLine)
        memory.rememberedMs = REMEMBERED_ON_LOST_LINE_MS;
      this.#people.add(memory);
    }
    this.#tellIfIdle();
  }

  endAll(): void {
    for (const visitor of this.all()) this.end(visitor);
    for (const memory of this.all()) this.end(memory);
  }

  followApp(isInBackground: boolean): void {
    this.appBackgrounded = isInBackground;
    for (const peer of this.peers()) peer.followApp();
  }

  /** The capture has died, or lives again. */
  followCapture(): void {
    for (const peer of this.peers()) peer.followCapture();
    this.shared.followObedience();
  }

  /** Only a viewer whom the user let in by hand has somebody to compare a code with. */
  async surfaceSafetyCode({ isAttended, peer, request }: Visitor): Promise<void> {
    if (!isAttended || !peer) return;
    const code = await peer.getSafetyCode();
    const { viewerId, requesterEmail } = request;
    if (!peer.isClosed) this.#owner.onSafetyCode.tell({ viewerId, code, requesterEmail });
  }

  #buildHandlers(visitor: Visitor): PeerHandlers {
    const { shared } = this;
    const { viewerId } = visitor.request;
    return {
      owner: this.#owner,
      emit: this.#host.emit,
      localVideoStream: () => this.localVideoStream,
      isCaptureLive: () => this.isCaptureLive(),
      // A camera's picture has no buttons, and no viewer answers for the phone's user.
      isTouchable: () =>
        shared.showsScreen() && (this.appBackgrounded || this.at('asks').length === 0),
      isAppInBackground: () => this.appBackgrounded,
      replayState: () => shared.replayState(),
      screenSize: () => shared.screenSize(),
      replayAnnotations: () => shared.replayAnnotations(),
      onAnnotation: (annotation) => shared.handleAnnotation(annotation),
      onWatermark: (identity) => shared.setViewerWatermark(viewerId, identity),
      onQualityManual: () => {
        if (visitor.peer) void this.quality.apply(visitor.peer);
      },
      onConnected: () => this.#handlePeerConnected(visitor),
      onClosed: () => this.end(visitor),
      onPartielRecu: () => {
        if (!this.all().some((one) => one.isSamePerson(visitor.request)))
          this.#forgetUploads(visitor);
      },
    };
  }

  #handlePeerConnected(visitor: Visitor): void {
    visitor.stage = 'in';
    if (visitor.isShown) return;
    visitor.isShown = true;
    const { isAttended, request } = visitor;
    const { viewerId, requesterEmail } = request;
    void auditSessionOpen(viewerId, isAttended, isAttended ? requesterEmail : undefined);
    this.#owner.onViewerEvent.tell(eventOf('joined', visitor));
    if (this.shown().length === 1) {
      this.#host.emit('host:controlled', { active: true });
      this.#owner.onStateChange.tell({ status: 'connected', peerId: viewerId });
    }
    this.#owner.onViewersChanged.tell(this.shown().length);
  }

  #forgetUploads({ name }: Visitor): void {
    discardPartialsOf(name).catch(() => undefined);
  }

  #tellIfIdle(): void {
    const isIdle = this.at('awaitsCapture', 'comingUp', 'in').length === 0;
    if (isIdle === this.#isIdle) return;
    this.#isIdle = isIdle;
    this.#owner.onCaptureIdle.tell(isIdle);
  }

  #lastHasLeft(): void {
    this.#host.emit('host:controlled', { active: false });
    this.quality.reset();
    this.shared.switchOff();
    this.#owner.onStateChange.tell({ status: 'disconnected', peerId: null });
  }
}

function eventOf(kind: HostViewerEvent['kind'], { request, posture }: Visitor): HostViewerEvent {
  const { viewerId, requesterEmail, brandingOrgId } = request;
  const mode = posture.viewOnly ? 'viewOnly' : 'control';
  return { kind, viewerId, requesterEmail, brandingOrgId, mode };
}
