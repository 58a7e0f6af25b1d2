// A viewer's way in: the rules or the user's consent, then the wait for a live capture, then its peer.
// How far each has come stands in `Viewers`; every yes is said here, and so is every no.
import { asObject, asText } from '#/common/json';
import type { IceCandidate } from '#/platform/webrtc/peerTypes';
import type { ConsentResolution, HostSlots } from '../ground/HostSlots';
import { type AutoAcceptRestriction, NO_RESTRICTION } from '../ground/hostAccount';
import type { Emit } from '../link/hostSocket';
import { type ConnectionRequest, memeCompte } from '../viewers/ConnectionRequest';
import type { Viewers } from '../viewers/Viewers';
import type { Visitor } from '../viewers/Visitor';
import { admissionVerdict, mayAutoAdmit } from './admissionRules';

/** One hand can ask in many names. Prompts that run out one after the other couldn't be answered, nor Stop
 * in them be pressed, and their notices would fill the shade, in which Android shows a few dozen. */
const MOST_QUESTIONS = 5;

/** Once is easily a mistake, or not seen in time, and after this long it is the first time again. */
const ONCE_MS = 300_000;

/** Resolves once a live capture is ready. `onReauthorize` brackets the time in which Android asks the
 * user for it again. */
export type CaptureProvider = (options: {
  onReauthorize(pending: boolean): void;
}) => Promise<unknown>;

export class Admission {
  guestMode = false;
  autoAcceptProvider: () => boolean = () => false;
  autoAcceptRestrictionProvider: () => AutoAcceptRestriction = () => NO_RESTRICTION;
  ensureStream: CaptureProvider | null = null;
  /** Told by whoever puts the question to the phone's user. */
  consentTimeoutMs = Number.POSITIVE_INFINITY;

  readonly #clientId: string;
  readonly #owner: HostSlots;
  readonly #viewers: Viewers;
  readonly #emit: Emit;
  /** The accounts to which the user last said no, or nothing at all, when, and whether for the second time. */
  readonly #turnedAway = new Map<string | undefined, { at: number; isAgain: boolean }>();
  #isShut = false;

  constructor(clientId: string, owner: HostSlots, viewers: Viewers, emit: Emit) {
    this.#clientId = clientId;
    this.#owner = owner;
    this.#viewers = viewers;
    this.#emit = emit;
  }

  /** Somebody may come in whom the phone's user isn't asked about. */
  get admitsUnasked(): boolean {
    return this.guestMode || this.autoAcceptProvider();
  }

  handleRequest(request: ConnectionRequest): void {
    if (this.#isShut) return;
    const { hostId, unattended, guest, brandingOrgId } = request;
    this.#owner.onIncomingRequest.tell({ hostId, unattended, guest, brandingOrgId });
    const visitor = this.#decide(request, this.#attenteDuMemeCompte(request));
    if (visitor) void this.#admitNewcomer(visitor);
  }

  /** A candidate belongs to the viewer's newest offer. One that names no sender is placed only where there
   * is no doubt. */
  handleCandidate(fromId: string | undefined, candidate: IceCandidate): void {
    const viewers = this.#viewers;
    const viewerId =
      fromId ??
      theOnly(viewers.at('comingUp', 'in')) ??
      theOnly(viewers.at('asks')) ??
      theOnly(viewers.at('awaitsCapture'));
    const visitor = viewers.newestAs(viewerId);
    if (visitor?.peer) void visitor.peer.addIceCandidate(candidate);
    else visitor?.ice.push(candidate);
  }

  async acceptConsent(viewerId: string): Promise<boolean> {
    // A prompt that outlived its time on frozen timers accepts nothing.
    this.expire(Date.now());
    const visitor = this.#askedAbout(viewerId);
    if (!visitor) return false;
    this.#turnedAway.delete(visitor.request.hostId);
    visitor.pass = 'accepted';
    this.#resolve(visitor, 'accepted');
    await this.#admitNewcomer(visitor);
    return true;
  }

  declineConsent(viewerId: string, reason: 'declined' | 'timeout'): boolean {
    const visitor = this.#askedAbout(viewerId);
    if (!visitor) return false;
    const { hostId } = visitor.request;
    const last = this.#turnedAway.get(hostId);
    const now = Date.now();
    const isAgain = last !== undefined && Math.abs(now - last.at) < ONCE_MS;
    this.#turnedAway.set(hostId, { at: now, isAgain });
    if (reason === 'timeout') this.#refuse(visitor, reason);
    else this.#turnAway(visitor.request);
    return true;
  }

  /** The user won't show the screen after all, which takes back every yes but to who is in. Once, whoever
   * waits for the screen waits on, for that may have been a mistake. */
  takeBackConsents(): void {
    for (const visitor of this.#viewers.all()) {
      if (visitor.stage === 'asks' || visitor.isShown) continue;
      if (visitor.stage === 'awaitsCapture' && visitor.pass) visitor.pass = null;
      else this.#refuse(visitor, 'declined');
    }
  }

  /** Whoever may no longer come in unasked, and isn't in, has to ask. */
  followAutoAccept(): void {
    const [isOn, restriction] = [this.autoAcceptProvider(), this.autoAcceptRestrictionProvider()];
    for (const visitor of this.#viewers.all()) {
      const { pass, isShown, request } = visitor;
      if (pass !== 'autoAccept' || isShown) continue;
      if (!mayAutoAdmit(isOn, restriction, request.hostId)) this.#refuse(visitor, 'declined');
    }
  }

  /** Ends whatever has lasted too long. */
  expire(now: number): void {
    for (const visitor of this.#viewers.all()) {
      if (!visitor.isOverdue(now, this.consentTimeoutMs)) continue;
      if (visitor.stage === 'asks') this.declineConsent(visitor.request.viewerId, 'timeout');
      else this.#viewers.end(visitor);
    }
  }

  /** Whoever had to do without the capture tries again. */
  reproposeStalledCapture(): void {
    const stalled = this.#viewers.at('awaitsCapture').filter(({ isStalled }) => isStalled);
    if (stalled.length === 0) return;
    console.info(
      `[HOST] capture : boîte Android reproposée (retour au premier plan) — ${stalled.length} viewer(s) en attente`,
    );
    for (const visitor of stalled) void this.#admitViewer(visitor);
  }

  /** Nobody who is on the way in arrives. */
  turnAllAway(): void {
    for (const visitor of this.#viewers.at('asks', 'awaitsCapture'))
      this.#drop(visitor, 'terminated');
  }

  /** And nobody sets out any more. Whoever was let in and heard nothing would ask again for minutes. */
  shut(): void {
    this.#isShut = true;
    for (const visitor of this.#viewers.at('awaitsCapture', 'comingUp'))
      this.#refuse(visitor, 'declined');
    this.turnAllAway();
  }

  #askedAbout(viewerId: string): Visitor | undefined {
    return this.#viewers.at('asks').find(({ request }) => request.viewerId === viewerId);
  }

  /** What this person has here. Whatever another account awaits under the same ID ends: the server finds a
   * viewer by its ID alone, and the user must not be asked about one person and let in another. */
  #attenteDuMemeCompte(request: ConnectionRequest): Visitor | undefined {
    const own = this.#viewers.all().find((one) => one.isSamePerson(request));
    for (const other of this.#viewers.at('asks', 'awaitsCapture', 'comingUp')) {
      const isOvertaken = other !== own && other.request.viewerId === request.viewerId;
      if (isOvertaken && !other.isShown) this.#drop(other, 'superseded');
    }
    return own;
  }

  /** Gives whoever may come in at once. Anybody else is turned down, or the user is asked about them. */
  #decide(request: ConnectionRequest, before: Visitor | undefined): Visitor | undefined {
    const verdict = admissionVerdict(request, {
      guestMode: this.guestMode,
      autoAccept: this.autoAcceptProvider() === true,
      restriction: this.autoAcceptRestrictionProvider(),
      isKnown: before?.isWelcome === true,
    });
    if (verdict === 'refuse') {
      if (before && before.stage !== 'in') this.#viewers.end(before);
      this.#respond(request, false);
      return undefined;
    }
    const visitor = this.#viewers.receive(request, before);
    if (verdict === 'ask') {
      // The same account asking again brings a new offer, but no new prompt and no more time.
      if (before?.stage !== 'asks') this.#requestConsent(visitor);
      return undefined;
    }
    if (before?.stage === 'asks') {
      visitor.ice.push(...before.ice);
      this.#resolve(before, 'auto_accepted');
    }
    if (verdict !== 'known') visitor.pass = verdict;
    return visitor;
  }

  #requestConsent(visitor: Visitor): void {
    if (!this.#mayDisturb(visitor) || !this.#hasRoomFor(visitor)) {
      this.#refuse(visitor, 'timeout');
      return;
    }
    const { viewerId, requesterEmail, brandingOrgId } = visitor.request;
    const timeoutMs = this.consentTimeoutMs;
    this.#owner.onConsentRequest.tell({ viewerId, requesterEmail, brandingOrgId, timeoutMs });
  }

  /** While a question stands on the screen, the phone obeys none of those who are in. An account to which the
   * user twice didn't say yes leaves them as long to work before it may ask again. */
  #mayDisturb({ request }: Visitor): boolean {
    const isAnybodyAtWork = !this.#viewers.appBackgrounded && this.#viewers.shown().length > 0;
    const last = this.#turnedAway.get(request.hostId);
    const mustWait = last?.isAgain && Math.abs(Date.now() - last.at) < this.consentTimeoutMs;
    return !isAnybodyAtWork || !mustWait;
  }

  /** Whoever asks in several names, or was turned away, keeps nobody else from asking. */
  #hasRoomFor(newcomer: Visitor): boolean {
    const asking = this.#viewers.at('asks');
    if (asking.length <= MOST_QUESTIONS) return true;
    const namesOf = ({ request: { hostId } }: Visitor) =>
      asking.filter(({ request }) => request.hostId === hostId).length;
    const tooMany =
      asking.findLast((one) => namesOf(one) > 1) ??
      asking.findLast(({ request }) => this.#turnedAway.has(request.hostId)) ??
      newcomer;
    if (tooMany !== newcomer) this.#refuse(tooMany, 'timeout');
    return tooMany !== newcomer;
  }

  /** Whoever was refused the screen before may be long gone by now, or hope to be taken for this one. */
  #admitNewcomer(visitor: Visitor): Promise<void> {
    for (const other of this.#viewers.at('awaitsCapture'))
      if (!other.pass) this.#refuse(other, 'declined');
    return this.#admitViewer(visitor);
  }

  async #admitViewer(visitor: Visitor): Promise<void> {
    const { viewerId } = visitor.request;
    const isListed = () => this.#viewers.has(visitor);
    this.#viewers.expect(visitor);
    try {
      await this.ensureStream?.({
        onReauthorize: (pending) => {
          if (!isListed()) return;
          if (pending) this.#viewers.leave(visitor);
          this.#emit('capture:reauth', { viewerId, pending });
        },
      });
    } catch (error) {
      if (isListed()) this.#stall(visitor, error);
      return;
    }
    if (!isListed()) return;
    if (visitor.pass) return this.#letIn(visitor);
    const again = this.#decide(visitor.request, visitor);
    if (again) await this.#admitViewer(again);
  }

  async #letIn(visitor: Visitor): Promise<void> {
    const { request, ice } = visitor;
    try {
      const peer = this.#viewers.open(visitor);
      await peer.handleOffer(request.sdp);
      for (const candidate of ice) await peer.addIceCandidate(candidate);
      if (peer.isClosed) return;
      this.#respond(request, true);
      void this.#viewers.surfaceSafetyCode(visitor);
    } catch (error) {
      if (!this.#viewers.has(visitor)) return;
      console.warn('[MVMobileHost] connection:request échoué:', error);
      this.#viewers.end(visitor);
    }
  }

  #stall(visitor: Visitor, error: unknown): void {
    const { viewerId } = visitor.request;
    const reason = classifyCaptureFailure(error);
    console.warn(captureFailureLogLine(reason, viewerId, error));
    visitor.isStalled = true;
    this.#viewers.leave(visitor);
    this.#emit('capture:reauth', { viewerId, pending: false, reason });
  }

  /** The user's no holds on whichever device of the account. Whoever is in was let in, and is in sight. */
  #turnAway({ viewerId, hostId }: ConnectionRequest): void {
    for (const visitor of this.#viewers.all()) {
      const { request, isShown } = visitor;
      const isMeant = request.viewerId === viewerId || memeCompte(request.hostId, hostId);
      if (isMeant && !isShown) this.#refuse(visitor, 'declined');
    }
  }

  #refuse(visitor: Visitor, reason: 'declined' | 'timeout'): void {
    visitor.pass = null;
    if (visitor.stage === 'gone') return;
    this.#respond(visitor.request, false, reason);
    this.#drop(visitor, reason);
  }

  #drop(visitor: Visitor, reason: ConsentResolution['reason']): void {
    const wasAskedAbout = visitor.stage === 'asks';
    this.#viewers.end(visitor);
    if (wasAskedAbout) this.#resolve(visitor, reason);
  }

  #resolve({ request }: Visitor, reason: ConsentResolution['reason']): void {
    const { viewerId, requesterEmail } = request;
    const accepted = reason === 'accepted' || reason === 'auto_accepted';
    this.#owner.onConsentResolved.tell({ viewerId, accepted, reason, requesterEmail });
  }

  #respond(request: ConnectionRequest, accepted: boolean, reason?: 'declined' | 'timeout'): void {
    const { hostId, viewerId } = request;
    const response = { accepted, hostId, clientId: this.#clientId, viewerId };
    this.#emit('connection:response', reason ? { ...response, reason } : response);
  }
}

function theOnly([first, second]: Visitor[]): string | undefined {
  return second ? undefined : first?.request.viewerId;
}

/** "not_validated": the user refused Android's question, or closed it without an answer. */
type CaptureFailureKind = 'not_validated' | 'failed';

function classifyCaptureFailure(error: unknown): CaptureFailureKind {
  const { name, message } = asObject(error) ?? {};
  return [name, message].includes('NotAllowedError') ? 'not_validated' : 'failed';
}

function captureFailureLogLine(kind: CaptureFailureKind, viewerId: string, error: unknown): string {
  if (kind === 'not_validated') {
    return `[HOST] capture : boîte Android refusée ou refermée sans réponse (viewer ${viewerId}) — reproposée au retour de l’appli au premier plan`;
  }
  const message = asText(asObject(error)?.message) ?? String(error ?? '');
  return `[HOST] capture : ré-acquisition échouée (viewer ${viewerId})${message && ` — ${message}`}`;
}
