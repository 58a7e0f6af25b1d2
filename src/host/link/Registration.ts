// Whether the server counts this phone as a host. A socket can be up while the server has forgotten
// it, so every pong is read for that.
import type { HostSlots } from '../ground/HostSlots';

type Line = { register(): void; ping(): void };

export class Registration {
  readonly #line: Line;
  readonly #owner: HostSlots;
  #inscrit = false;
  #inscriptionDemandeeAt: number | null = null;
  #presenceAVerifier = false;
  #idHoteRefuse = false;

  constructor(line: Line, owner: HostSlots) {
    this.#line = line;
    this.#owner = owner;
  }

  /** How long a registration has waited for its acknowledgement; 0 when none waits. */
  waitedMs(now: number): number {
    return now - (this.#inscriptionDemandeeAt ?? now);
  }

  demanderInscription(now = Date.now()): void {
    this.#inscriptionDemandeeAt = now;
    this.#line.register();
  }

  marquerInscrit(): void {
    this.#inscriptionDemandeeAt = null;
    this.#signalerIdRefuse(false);
    if (this.#inscrit) return;
    this.#inscrit = true;
    this.#owner.onSignalingStateChange.tell('connected');
  }

  /** Another account owns the ID. The host stays on the line until it is set free. */
  refused(): void {
    console.warn(
      '[MVMobileHost] inscription refusée : ID d’hôte lié à un autre compte — en attente de sa libération',
    );
    this.#inscriptionDemandeeAt = null;
    this.#signalerIdRefuse(true);
  }

  oublierInscription(): void {
    this.#inscrit = false;
    this.#inscriptionDemandeeAt = null;
    this.#presenceAVerifier = false;
  }

  /** After a time in which the host may have missed that the server dropped it. */
  verifierInscription(now: number, reason: string): void {
    console.info(`[MVMobileHost] présence à vérifier (${reason}) — question au signaling`);
    if (this.#inscriptionDemandeeAt !== null) {
      this.demanderInscription(now);
    } else {
      this.#presenceAVerifier = true;
      this.#line.ping();
    }
  }

  /** Reads a pong's word on the registration; an older server says nothing of it. */
  lirePresence(registered: boolean | undefined): void {
    const wasAsked = this.#presenceAVerifier;
    this.#presenceAVerifier = false;
    if (registered === true) {
      this.marquerInscrit();
      return;
    }
    if (this.#inscriptionDemandeeAt !== null || this.#idHoteRefuse) return;
    if (registered === false) {
      console.warn('[MVMobileHost] le signaling ne nous compte plus — réinscription (même socket)');
      if (this.#inscrit) this.#owner.onSignalingStateChange.tell('reconnecting');
      this.#inscrit = false;
      this.demanderInscription();
    } else if (wasAsked) {
      console.info(
        '[MVMobileHost] présence non confirmée par le signaling — réinscription (même socket)',
      );
      this.demanderInscription();
    }
  }

  #signalerIdRefuse(refused: boolean): void {
    if (refused === this.#idHoteRefuse) return;
    this.#idHoteRefuse = refused;
    this.#owner.onHostIdRefusedChange.tell(refused);
  }
}
