// The requests that wait for the user's word, one a viewer. However a wait ends, the owner is told.
import { Timer } from '#/common/Timer';
import type { IceCandidate } from '#/platform/webrtc/peerTypes';
import type { ConsentResolution, HostSlots } from '../HostSlots';
import { type ConnectionRequest, memeCompte } from './admissionRules';

const CONSENT_TIMEOUT_MS = 30_000;

type PendingConsent = {
  request: ConnectionRequest;
  /** The viewer's candidates that have come meanwhile. */
  ice: IceCandidate[];
  readonly timer: Timer;
  readonly expiresAt: number;
};

type Refuse = (request: ConnectionRequest, reason: 'declined' | 'timeout') => void;

export class Consents {
  readonly #pending = new Map<string, PendingConsent>();
  readonly #owner: HostSlots;
  readonly #refuse: Refuse;

  constructor(owner: HostSlots, refuse: Refuse) {
    this.#owner = owner;
    this.#refuse = refuse;
  }

  get waiting(): ReadonlyMap<string, { ice: IceCandidate[] }> {
    return this.#pending;
  }

  /** The same account asking again brings a new offer, but no new prompt and no more time. */
  requestConsent(request: ConnectionRequest): void {
    const { viewerId, requesterEmail, brandingOrgId } = request;
    const waiting = this.#attenteDuMemeCompte(request);
    if (waiting) {
      waiting.ice = [];
      waiting.request = {
        ...request,
        requesterEmail: requesterEmail ?? waiting.request.requesterEmail,
        brandingOrgId: brandingOrgId ?? waiting.request.brandingOrgId,
      };
      return;
    }
    const timer = new Timer();
    const expiresAt = Date.now() + CONSENT_TIMEOUT_MS;
    this.#pending.set(viewerId, { request, ice: [], timer, expiresAt });
    timer.start(CONSENT_TIMEOUT_MS, () => this.decline(viewerId, 'timeout'));
    this.#owner.onConsentRequest.tell({
      viewerId,
      requesterEmail,
      brandingOrgId,
      timeoutMs: CONSENT_TIMEOUT_MS,
    });
  }

  /** Gives what was accepted. A prompt that outlived its time on frozen timers accepts nothing. */
  accept(viewerId: string): PendingConsent | undefined {
    this.expire(Date.now());
    return this.#end(viewerId, 'accepted');
  }

  decline(viewerId: string, reason: 'declined' | 'timeout'): boolean {
    const consent = this.#pending.get(viewerId);
    if (!consent) return false;
    this.#refuse(consent.request, reason);
    this.#end(viewerId, reason);
    return true;
  }

  /** A rule lets this viewer in, so its wait is over; gives the candidates that it had gathered. */
  overtake(request: ConnectionRequest): IceCandidate[] {
    this.#attenteDuMemeCompte(request);
    return this.#end(request.viewerId, 'auto_accepted')?.ice ?? [];
  }

  expire(now: number): void {
    for (const [viewerId, { expiresAt }] of this.#pending) {
      if (now >= expiresAt) this.decline(viewerId, 'timeout');
    }
  }

  dropAll(): void {
    for (const viewerId of this.#pending.keys()) this.#end(viewerId, 'terminated');
  }

  /** A wait of another account under this viewer's ID ends here: the user must not be asked about
   * one person and let in another. */
  #attenteDuMemeCompte({ viewerId, hostId }: ConnectionRequest): PendingConsent | undefined {
    const waiting = this.#pending.get(viewerId);
    if (memeCompte(waiting?.request.hostId, hostId)) return waiting;
    this.#end(viewerId, 'superseded');
    return undefined;
  }

  #end(viewerId: string, reason: ConsentResolution['reason']): PendingConsent | undefined {
    const consent = this.#pending.get(viewerId);
    if (!consent) return undefined;
    consent.timer.stop();
    this.#pending.delete(viewerId);
    const accepted = reason === 'accepted' || reason === 'auto_accepted';
    const { requesterEmail } = consent.request;
    this.#owner.onConsentResolved.tell({ viewerId, accepted, reason, requesterEmail });
    return consent;
  }
}
