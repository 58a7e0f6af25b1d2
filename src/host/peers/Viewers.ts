// Who is in. Every peer is made here and has a seat until it closes, so nothing lives that a stop would
// miss. A viewer that comes back on a new peer keeps its seat meanwhile, and stays on the screen.
import { discardPartialsOf } from '#/files/phone/partialFiles';
import type { AnsweringConnection, MediaStream } from '#/platform/webrtc/webrtc';
import { type ConnectionRequest, memeCompte } from '../admission/admissionRules';
import { auditSessionClose, auditSessionOpen } from '../audit/sessionAudit';
import type { HostSlots, HostViewerEvent } from '../HostSlots';
import type { Emit } from '../link/hostSocket';
import { AdaptiveQuality } from '../quality/AdaptiveQuality';
import { Acquaintances } from './Acquaintances';
import { MobileViewerPeer, type PeerHandlers } from './MobileViewerPeer';
import { SharedState } from './SharedState';

/** A connection to which the viewer never sent a candidate neither comes up nor fails. */
const COMING_UP_MAX_MS = 60_000;
/** Nobody can tell a lost line from a viewer who has left. A viewer tries to come back for almost three
 * minutes, and may then have to be let in again. */
const UPLOADS_KEPT_MS = 240_000;

type Seat = {
  peer: MobileViewerPeer;
  /** The requester's e-mail address. */
  label: string | undefined;
  /** The organisation in whose name this viewer comes. */
  brandingOrgId: string | undefined;
  /** The user let this viewer in by hand. */
  attended: boolean;
  /** Its connection has come up, so it is counted, shown and in the audit log. */
  hasJoined: boolean;
  /** Its peer was closed to make room for a new one. */
  isReplacing: boolean;
  /** When the peer was made; null once it has come up. */
  comingUpSince: number | null;
};

interface Surroundings {
  emit: Emit;
  connect(): AnsweringConnection;
  onSeatFreed(): void;
  /** Somebody waits for the user's yes or no. */
  isUserAsked(): boolean;
}

export class Viewers {
  readonly shared: SharedState;
  readonly quality = new AdaptiveQuality();
  localVideoStream: MediaStream | null = null;
  #appBackgrounded = false;
  readonly #seats = new Map<string, Seat>();
  /** When each person went whose unfinished uploads are still kept. */
  readonly #missingSince = new Map<string, number>();
  readonly #acquaintances = new Acquaintances();
  readonly #owner: HostSlots;
  readonly #host: Surroundings;

  constructor(owner: HostSlots, host: Surroundings) {
    this.#owner = owner;
    this.#host = host;
    this.shared = new SharedState(owner, () => this.peers());
  }

  /** The peers that live, connected or not yet. */
  peers(): MobileViewerPeer[] {
    return [...this.#seats.values()].map(({ peer }) => peer).filter((peer) => !peer.isClosed);
  }

  peerOf(viewerId: string): MobileViewerPeer | undefined {
    const peer = this.#seats.get(viewerId)?.peer;
    return peer?.isClosed ? undefined : peer;
  }

  /** The viewers that the user is shown, each by its latest peer. */
  joined(): MobileViewerPeer[] {
    return [...this.#seats.values()].filter(({ hasJoined }) => hasJoined).map(({ peer }) => peer);
  }

  /** Whether the same person is shown as in under this ID, was until a moment ago, or has just been
   * accepted. */
  knows(request: ConnectionRequest): boolean {
    const seat = this.#seats.get(request.viewerId);
    const isIn = seat?.hasJoined === true && memeCompte(seat.peer.account, request.hostId);
    return isIn || this.#acquaintances.recall(request) !== undefined;
  }

  /** The user has accepted this request, whatever becomes of it. */
  expect(request: ConnectionRequest): void {
    this.#acquaintances.remember(request, { attended: true });
  }

  /** The user has said no to this request, and so to its account. */
  turnAway({ hostId }: ConnectionRequest): void {
    this.#acquaintances.forgetAccount(hostId);
  }

  labelOf(viewerId: string): string | undefined {
    return this.#seats.get(viewerId)?.label;
  }

  get isAppInBackground(): boolean {
    return this.#appBackgrounded;
  }

  followApp(isInBackground: boolean): void {
    this.#appBackgrounded = isInBackground;
    for (const peer of this.peers()) peer.followApp();
  }

  /** Closes the viewer's peer for a new one. Another account under the same ID is another person:
   * it inherits nothing, and the one before has left. */
  makeRoom(viewerId: string, account: string | undefined): void {
    const seat = this.#seats.get(viewerId);
    if (!seat) return;
    seat.isReplacing = true;
    seat.peer.close();
    if (!memeCompte(seat.peer.account, account)) this.#vacate(seat);
  }

  /** The new peer for which room was made won't come. */
  giveUpReplacement(viewerId: string): void {
    const seat = this.#seats.get(viewerId);
    if (seat?.isReplacing) this.#vacate(seat);
  }

  /** Gives an admitted viewer, for whom room was made, its peer. */
  seat(request: ConnectionRequest, attended: boolean) {
    const { viewerId, hostId, requesterEmail } = request;
    const kept = this.#seats.get(viewerId);
    const known = this.#acquaintances.recall(request);
    const peer: MobileViewerPeer = new MobileViewerPeer(
      { viewerId, account: hostId, posture: kept?.peer.posture ?? known?.posture },
      this.#host.connect(),
      this.#buildHandlers(
        () => seat,
        () => peer,
      ),
    );
    const seat: Seat = Object.assign(kept ?? { hasJoined: false }, {
      peer,
      label: requesterEmail ?? kept?.label,
      attended: attended || kept?.attended === true || known?.attended === true,
      isReplacing: false,
      comingUpSince: Date.now(),
      brandingOrgId: request.brandingOrgId ?? kept?.brandingOrgId,
    });
    this.#seats.set(viewerId, seat);
    return peer;
  }

  /** Only a viewer whom the user let in by hand has somebody to compare a code with. */
  async surfaceSafetyCode(peer: MobileViewerPeer): Promise<void> {
    const { viewerId } = peer;
    const seat = this.#seats.get(viewerId);
    if (!seat?.attended) return;
    const code = await peer.getSafetyCode();
    if (!peer.isClosed)
      this.#owner.onSafetyCode.tell({ viewerId, code, requesterEmail: seat.label });
  }

  closeStragglers(now: number): void {
    for (const { peer, comingUpSince } of [...this.#seats.values()]) {
      if (comingUpSince !== null && now - comingUpSince >= COMING_UP_MAX_MS) peer.close();
    }
    for (const [person, since] of [...this.#missingSince]) {
      if (now - since >= UPLOADS_KEPT_MS) this.#forgetUploads(person);
    }
  }

  closeAll(): void {
    for (const seat of [...this.#seats.values()]) {
      seat.peer.close();
      this.#vacate(seat);
    }
    for (const person of [...this.#missingSince.keys()]) this.#forgetUploads(person);
    this.#acquaintances.forgetAll();
  }

  #buildHandlers(seat: () => Seat, peer: () => MobileViewerPeer): PeerHandlers {
    const { shared } = this;
    return {
      owner: this.#owner,
      emit: this.#host.emit,
      wasLetInUnasked: () => !seat().attended,
      localVideoStream: () => this.localVideoStream,
      isCaptureLive: () => this.#isCaptureLive(),
      // A camera's picture has no buttons, and no viewer answers for the phone's user.
      isTouchable: () =>
        shared.showsScreen() && (this.#appBackgrounded || !this.#host.isUserAsked()),
      isAppInBackground: () => this.#appBackgrounded,
      replayState: () => shared.replayState(),
      screenSize: () => shared.screenSize(),
      replayAnnotations: () => shared.replayAnnotations(),
      onAnnotation: (annotation) => shared.handleAnnotation(annotation),
      onWatermark: (identity) => shared.setViewerWatermark(peer().viewerId, identity),
      onQualityManual: () => void this.quality.apply(peer()),
      onConnected: () => this.#handlePeerConnected(seat()),
      onClosed: () => {
        if (seat().peer === peer() && !seat().isReplacing) this.#vacate(seat());
      },
      onPartielRecu: () => {
        const { personName } = peer();
        if (!this.#missingSince.has(personName)) this.#forgetUploads(personName);
      },
    };
  }

  #isCaptureLive(): boolean {
    const [track] = this.localVideoStream?.getVideoTracks() ?? [];
    return track?.readyState === 'live';
  }

  #isTaken(seat: Seat): boolean {
    return this.#seats.get(seat.peer.viewerId) === seat;
  }

  #handlePeerConnected(seat: Seat): void {
    const { viewerId } = seat.peer;
    seat.comingUpSince = null;
    if (seat.hasJoined) return;
    seat.hasJoined = true;
    void auditSessionOpen(viewerId, seat.attended, seat.attended ? seat.label : undefined);
    this.#owner.onViewerEvent.tell(eventOf('joined', seat));
    if (this.joined().length === 1) {
      this.#host.emit('host:controlled', { active: true });
      this.#owner.onStateChange.tell({ status: 'connected', peerId: viewerId });
    }
    this.#owner.onViewersChanged.tell(this.joined().length);
  }

  /** A viewer has left for good. */
  #vacate(seat: Seat): void {
    if (!this.#isTaken(seat)) return;
    const { viewerId } = seat.peer;
    const owner = this.#owner;
    this.#seats.delete(viewerId);
    this.shared.forgetViewer(viewerId);
    this.#missingSince.set(seat.peer.personName, Date.now());
    if (seat.attended)
      owner.onSafetyCode.tell({ viewerId, code: null, requesterEmail: seat.label });
    if (seat.hasJoined) {
      const { attended, peer } = seat;
      const person = { viewerId, hostId: peer.account };
      if (peer.isExpelled) this.#acquaintances.forget(person);
      else this.#acquaintances.remember(person, { attended, posture: peer.posture });
      void auditSessionClose(viewerId);
      owner.onViewerEvent.tell(eventOf('left', seat));
      owner.onViewersChanged.tell(this.joined().length);
      if (this.joined().length === 0) this.#lastHasLeft();
    }
    this.#host.onSeatFreed();
  }

  #forgetUploads(person: string): void {
    this.#missingSince.delete(person);
    const isBack = [...this.#seats.values()].some(({ peer }) => peer.personName === person);
    if (!isBack) discardPartialsOf(person).catch(() => undefined);
  }

  #lastHasLeft(): void {
    this.#host.emit('host:controlled', { active: false });
    this.quality.reset();
    this.shared.switchOff();
    this.#owner.onStateChange.tell({ status: 'disconnected', peerId: null });
  }
}

function eventOf(
  kind: HostViewerEvent['kind'],
  { peer, label, brandingOrgId }: Seat,
): HostViewerEvent {
  const mode = peer.posture.viewOnly ? 'viewOnly' : 'control';
  return { kind, viewerId: peer.viewerId, requesterEmail: label, brandingOrgId, mode };
}
