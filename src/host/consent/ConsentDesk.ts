// The viewers who wait for the user's yes or no: listed for the prompt, announced when the app is not
// in front, and each answer reported to the service.
import { ApiError } from '#/api/ApiError';
import { apiFetch } from '#/api/apiClient';
import { fetchPublicBranding } from '#/api/organizations';
import { stationFetch } from '#/station/stationApi';
import { isClientStationMode } from '#/station/stationStore';
import { wasMeant } from '#/ui/wasMeant';
import type { CaptureSlot } from '../capture/CaptureSlot';
import type { RunContext } from '../engine/RunContext';
import type { ConsentRequest, ConsentResolution } from '../ground/HostSlots';
import { dismissConsentNotification, presentConsentNotification } from './consentNotification';

/** Nobody waits longer for an answer. */
export const CONSENT_TIMEOUT_MS = 30_000;

let lastSeq = 0;

export class ConsentDesk {
  readonly #run: RunContext;
  readonly #slot: CaptureSlot;
  readonly #clientId: string;
  /** By viewer; a notice may still be on its way when its wait ends. */
  readonly #notices = new Map<string, Promise<string | null>>();
  #resolvedAt = Number.NEGATIVE_INFINITY;

  constructor(run: RunContext, slot: CaptureSlot, clientId: string) {
    this.#run = run;
    this.#slot = slot;
    this.#clientId = clientId;
    run.host.setConsentTimeout(CONSENT_TIMEOUT_MS);
    run.host.onConsentRequest((request) => this.#onRequest(request));
    run.host.onConsentResolved((resolution) => this.#onResolved(resolution));
    run.life.addEventListener('abort', () => {
      for (const viewerId of [...this.#notices.keys()]) this.#withdraw(viewerId);
      run.publish({ pendingConsents: [] });
    });
  }

  accept(viewerId: string, seq: number): void {
    if (!this.#stands(seq)) return;
    void this.#run.host.acceptConsent(viewerId);
    // Who says yes here is ready for Android's question, even where they refused it a moment ago.
    this.#slot.renewIfWanted();
  }

  decline(viewerId: string, seq: number): void {
    if (this.#stands(seq)) this.#run.host.declineConsent(viewerId);
  }

  /** Another request may have taken its place since it was drawn. */
  #stands(seq: number): boolean {
    return this.#run.values().pendingConsents.some((one) => one.seq === seq);
  }

  holdsTaps(): boolean {
    const isWaiting = this.#run.values().pendingConsents.length > 0;
    return isWaiting || !wasMeant('consentGone', this.#resolvedAt);
  }

  #onRequest({ viewerId, requesterEmail, brandingOrgId, timeoutMs }: ConsentRequest): void {
    const { life, values, publish } = this.#run;
    if (life.aborted) return;
    lastSeq += 1;
    const entry = { seq: lastSeq, viewerId, requesterEmail, expiresAt: Date.now() + timeoutMs };
    publish({ pendingConsents: [...values().pendingConsents, entry] });
    if (brandingOrgId) void this.#brand(entry.seq, brandingOrgId);
    if (this.#slot.isUserElsewhere) {
      this.#notices.set(viewerId, presentConsentNotification(viewerId, requesterEmail));
    }
  }

  async #brand(seq: number, orgId: string): Promise<void> {
    const branding = await fetchPublicBranding(orgId);
    if (!branding) return;
    const { pendingConsents } = this.#run.values();
    this.#run.publish({
      pendingConsents: pendingConsents.map((one) => (one.seq === seq ? { ...one, branding } : one)),
    });
  }

  #onResolved({ viewerId, accepted, reason, requesterEmail }: ConsentResolution): void {
    const { pendingConsents } = this.#run.values();
    const others = pendingConsents.filter((one) => one.viewerId !== viewerId);
    // Nobody was asked about this one, so there is no decision to record.
    if (others.length === pendingConsents.length) return;
    this.#resolvedAt = performance.now();
    this.#run.publish({ pendingConsents: others });
    this.#withdraw(viewerId);
    // The server's own ending of a wait is nobody's decision.
    if (reason === 'terminated') return;
    const machineClientId = this.#clientId;
    void recordConsentDecision({ accepted, viewerId, requesterEmail, machineClientId, reason });
  }

  #withdraw(viewerId: string): void {
    void this.#notices.get(viewerId)?.then(dismissConsentNotification);
    this.#notices.delete(viewerId);
  }
}

type ConsentDecision = ConsentResolution & { machineClientId: string };

/** Never fails: the decision stands whatever the service answers. */
async function recordConsentDecision(decision: ConsentDecision): Promise<void> {
  const path = '/sessions/consent';
  const request = { method: 'POST', body: JSON.stringify(decision) };
  const unrecorded = (status: number) =>
    console.debug(`[consent] audit non enregistré (${status})`);
  try {
    if (isClientStationMode()) {
      const { ok, status } = await stationFetch(path, request);
      if (!ok) unrecorded(status);
    } else {
      await apiFetch(path, request);
    }
  } catch (error) {
    unrecorded(error instanceof ApiError ? error.status : 0);
  }
}
