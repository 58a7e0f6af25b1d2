// A viewer's way in: the rules or the user's consent, then the wait for a live capture, then its peer.
// A viewer is on that way once at most. Its newest request wins, and whatever comes back from a wait
// goes on only while it is still the one that is listed.
import type { IceCandidate } from '#/platform/webrtc/peerTypes';
import type { HostSlots } from '../HostSlots';
import type { Emit } from '../link/hostSocket';
import type { Viewers } from '../peers/Viewers';
import {
  type AutoAcceptRestriction,
  admissionVerdict,
  type ConnectionRequest,
  NO_RESTRICTION,
} from './admissionRules';
import { Consents } from './Consents';
import {
  CaptureReauthRetryGate,
  captureFailureLogLine,
  classifyCaptureFailure,
} from './captureReauth';

const STALLED_ADMISSION_TTL_MS = 600_000;

/** Resolves once a live capture is ready. `onReauthorize` brackets the time in which Android asks the
 * user for it again. */
export type CaptureProvider = (options: {
  onReauthorize(pending: boolean): void;
}) => Promise<unknown>;

/** A viewer who may come in and has no peer yet. */
type Entrant = {
  readonly request: ConnectionRequest;
  readonly ice: IceCandidate[];
  /** The user accepted its prompt. */
  readonly attended: boolean;
  /** When the capture failed for it; until then it waits for the capture. */
  stalledSince?: number;
};

export class Admission {
  guestMode = false;
  autoAcceptProvider: () => boolean = () => false;
  autoAcceptRestrictionProvider: () => AutoAcceptRestriction = () => NO_RESTRICTION;
  ensureStream: CaptureProvider | null = null;

  readonly #clientId: string;
  readonly #owner: HostSlots;
  readonly #viewers: Viewers;
  readonly #emit: Emit;
  readonly #consents: Consents;
  readonly #entrants = new Map<string, Entrant>();
  readonly #reauthGate = new CaptureReauthRetryGate();
  #isCaptureIdle = true;
  #isShut = false;

  constructor(clientId: string, owner: HostSlots, viewers: Viewers, emit: Emit) {
    this.#clientId = clientId;
    this.#owner = owner;
    this.#viewers = viewers;
    this.#emit = emit;
    this.#consents = new Consents(owner, (request, reason) => {
      if (reason === 'declined') viewers.turnAway(request);
      this.#respond(request, false, reason);
    });
  }

  handleRequest(request: ConnectionRequest): void {
    const { viewerId, hostId, unattended, guest, brandingOrgId } = request;
    if (this.#isShut) return;
    this.#entrants.delete(viewerId);
    this.#owner.onIncomingRequest.tell({ hostId, unattended, guest, brandingOrgId });
    const verdict = admissionVerdict(request, {
      guestMode: this.guestMode,
      autoAccept: this.autoAcceptProvider() === true,
      restriction: this.autoAcceptRestrictionProvider(),
      isKnown: this.#viewers.knows(request),
    });
    if (verdict === 'admit') {
      void this.#admitViewer({ request, ice: this.#consents.overtake(request), attended: false });
      return;
    }
    if (verdict === 'ask') this.#consents.requestConsent(request);
    else this.#respond(request, false);
    this.#leftOutside(viewerId);
  }

  /** A candidate belongs to the viewer's newest offer, which a waiting consent holds before a peer.
   * One that names no sender is placed only where there is no doubt. */
  handleCandidate(fromId: string | undefined, candidate: IceCandidate): void {
    const consents = this.#consents.waiting;
    const viewerId =
      fromId ??
      theOnly(this.#viewers.peers().map((peer) => peer.viewerId)) ??
      theOnly([...consents.keys()]) ??
      theOnly([...this.#entrants.keys()]);
    if (viewerId === undefined) return;
    const waiting = consents.get(viewerId) ?? this.#entrants.get(viewerId);
    if (waiting) waiting.ice.push(candidate);
    else void this.#viewers.peerOf(viewerId)?.addIceCandidate(candidate);
  }

  async acceptConsent(viewerId: string): Promise<boolean> {
    const consent = this.#consents.accept(viewerId);
    if (!consent) return false;
    this.#viewers.expect(consent.request);
    await this.#admitViewer({ request: consent.request, ice: consent.ice, attended: true });
    return true;
  }

  declineConsent(viewerId: string, reason: 'declined' | 'timeout'): boolean {
    return this.#consents.decline(viewerId, reason);
  }

  isUserAsked(): boolean {
    return this.#consents.waiting.size > 0;
  }

  expireConsents(now: number): void {
    this.#consents.expire(now);
  }

  onAppBackground(): void {
    this.#reauthGate.onBackground();
  }

  onAppForeground(): void {
    if (this.#reauthGate.onForeground()) this.#reproposeStalledCapture('retour au premier plan');
  }

  /** Nobody who is on the way in arrives. */
  turnAllAway(): void {
    this.#entrants.clear();
    this.#consents.dropAll();
    this.reportIfIdle();
  }

  /** And nobody sets out any more. */
  shut(): void {
    this.#isShut = true;
    this.turnAllAway();
  }

  /** The capture may rest once there is no peer and nobody waits for it. */
  reportIfIdle(): void {
    const isAwaited = [...this.#entrants.values()].some((one) => one.stalledSince === undefined);
    if (this.#isCaptureIdle || isAwaited || this.#viewers.peers().length > 0) return;
    this.#isCaptureIdle = true;
    this.#owner.onCaptureIdle.tell(true);
  }

  async #admitViewer(entrant: Entrant): Promise<void> {
    const { viewerId, hostId } = entrant.request;
    if (this.#isShut) return;
    const isListed = () => this.#entrants.get(viewerId) === entrant;
    this.#entrants.set(viewerId, entrant);
    this.#viewers.makeRoom(viewerId, hostId);
    if (!isListed()) return;
    this.#isCaptureIdle = false;
    this.#owner.onCaptureIdle.tell(false);

    this.#reauthGate.requestStarted(!this.#viewers.isAppInBackground);
    try {
      await this.ensureStream?.({
        onReauthorize: (pending) => {
          if (isListed()) this.#emit('capture:reauth', { viewerId, pending });
        },
      });
    } catch (error) {
      if (isListed()) this.#stall(entrant, error);
    }
    if (this.#reauthGate.requestSettled()) {
      this.#reproposeStalledCapture('retour au premier plan pendant la demande');
    }
    if (!isListed() || entrant.stalledSince !== undefined) return;
    this.#entrants.delete(viewerId);
    await this.#letIn(entrant);
  }

  async #letIn({ request, ice, attended }: Entrant): Promise<void> {
    let peer: ReturnType<Viewers['seat']> | undefined;
    try {
      peer = this.#viewers.seat(request, attended);
      await peer.handleOffer(request.sdp);
      for (const candidate of ice) await peer.addIceCandidate(candidate);
      if (peer.isClosed) return;
      this.#respond(request, true);
      void this.#viewers.surfaceSafetyCode(peer);
    } catch (error) {
      if (peer?.isClosed) return;
      console.warn('[MVMobileHost] connection:request échoué:', error);
      if (peer) peer.close();
      else this.#leftOutside(request.viewerId);
    }
  }

  #stall(entrant: Entrant, error: unknown): void {
    const { viewerId } = entrant.request;
    const reason = classifyCaptureFailure(error);
    console.warn(captureFailureLogLine(reason, viewerId, error));
    entrant.stalledSince = Date.now();
    this.#emit('capture:reauth', { viewerId, pending: false, reason });
    this.#leftOutside(viewerId);
  }

  #reproposeStalledCapture(reason: string): void {
    const stalled: Entrant[] = [];
    for (const [viewerId, { stalledSince, ...entrant }] of this.#entrants) {
      if (stalledSince === undefined) continue;
      if (Date.now() - stalledSince > STALLED_ADMISSION_TTL_MS) this.#entrants.delete(viewerId);
      else stalled.push(entrant);
    }
    if (stalled.length === 0) return;
    console.info(
      `[HOST] capture : boîte Android reproposée (${reason}) — ${stalled.length} viewer(s) en attente`,
    );
    for (const entrant of stalled) {
      this.#emit('capture:reauth', { viewerId: entrant.request.viewerId, pending: true });
      void this.#admitViewer(entrant);
    }
  }

  /** No new peer comes for this viewer for now. If its old one made room for that, it has left. */
  #leftOutside(viewerId: string): void {
    this.#viewers.giveUpReplacement(viewerId);
    this.reportIfIdle();
  }

  #respond(request: ConnectionRequest, accepted: boolean, reason?: 'declined' | 'timeout'): void {
    const { hostId, viewerId } = request;
    const response = { accepted, hostId, clientId: this.#clientId, viewerId };
    this.#emit('connection:response', reason ? { ...response, reason } : response);
  }
}

function theOnly(viewerIds: string[]): string | undefined {
  return viewerIds.length === 1 ? viewerIds[0] : undefined;
}
