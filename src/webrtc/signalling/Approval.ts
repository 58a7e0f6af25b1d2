// A request that waits for an administrator. The server keeps its offer meanwhile, and asks for a
// fresh one before it goes on to the host.
import type { PeerLink } from '../peer/PeerLink';
import { offreSansCandidats } from '../peer/sdp';

/** The server keeps no longer offer than this. */
const SIGNALING_MAX_SDP_BYTES = 8192;

export class Approval {
  #pending: { requestId: string | undefined } | null = null;

  get isPending(): boolean {
    return this.#pending !== null;
  }

  begin(requestId: string | undefined): void {
    this.#pending = { requestId };
  }

  end(): void {
    this.#pending = null;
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
