// The people who must agree to a request: an administrator, for whom the server holds the request and
// asks for a fresh offer before it goes on, and whoever sits at the host.
import { Timer } from '#/common/Timer';
import type { PeerLink } from '../peer/PeerLink';
import { offreSansCandidats } from '../peer/sdp';

/** The server keeps no longer offer than this. */
const SIGNALING_MAX_SDP_BYTES = 8192;

/** A host that answers by itself does so sooner. */
const AWAITING_DECISION_GRACE_MS = 1500;

export class Approval {
  #pending: { requestId: string | undefined; isPassedOver: boolean } | null = null;
  #wasNeeded = false;
  readonly #awaitingDecisionTimer = new Timer();

  /** An administrator has the request in hand. */
  get isPending(): boolean {
    return this.#pending !== null;
  }

  /** Whether the latest request lay with an administrator, as the same one would again. */
  get wasNeeded(): boolean {
    return this.#wasNeeded;
  }

  /** The request went to the host. Tells when its user is probably being asked. */
  awaitHost(tellAwaiting: () => void): void {
    this.#wasNeeded = false;
    this.#awaitingDecisionTimer.start(AWAITING_DECISION_GRACE_MS, tellAwaiting);
  }

  awaitAdministrator(requestId: string | undefined): void {
    this.end();
    this.#wasNeeded = true;
    this.#pending = { requestId, isPassedOver: false };
  }

  /** An earlier request, repeated since, was approved in place of this one. */
  passOver(): void {
    if (this.#pending) this.#pending.isPassedOver = true;
  }

  /** Whether the host speaks of an earlier request: this one has not reached it yet. */
  get isPassedOver(): boolean {
    return this.#pending?.isPassedOver === true;
  }

  /** Nobody is waited for any more. */
  end(): void {
    this.#pending = null;
    this.#awaitingDecisionTimer.stop();
  }

  /** A decision speaks of this request unless both name one and they differ. */
  isMeantBy(requestId: string | undefined): boolean {
    const pending = this.#pending?.requestId;
    return pending === undefined || requestId === undefined || pending === requestId;
  }

  async refreshOffer(
    requestId: string | undefined,
    link: PeerLink | null,
    send: (refreshed: { requestId: string; sdp: string }) => void,
  ): Promise<void> {
    const pending = this.#pending;
    if (requestId === undefined || requestId !== pending?.requestId || !link?.awaitsAnswer) {
      console.warn('[WebRTC] no offer to refresh for', requestId);
      return;
    }
    try {
      await link.offer((offer) => {
        const sdp = offreSansCandidats(offer);
        if (this.#pending !== pending) {
          console.warn('[WebRTC] the refreshed offer came too late');
        } else if (sdp.length > SIGNALING_MAX_SDP_BYTES) {
          console.warn('[WebRTC] the refreshed offer is too long:', sdp.length);
        } else {
          send({ requestId, sdp });
        }
      });
    } catch (error) {
      console.warn('[WebRTC] offer not refreshed:', error);
    }
  }
}
