// One person's way into this phone and out of it. A new request of the same person takes this record's
// place, so whatever comes back from a wait for the earlier one finds it no longer listed.
import type { IceCandidate } from '#/platform/webrtc/peerTypes';
import { LONGEST_RECONNECTION_MS } from '#/webrtc/reconnection/ReconnectController';
import { type ConnectionRequest, memeCompte } from './ConnectionRequest';
import type { MobileViewerPeer } from './MobileViewerPeer';
import type { Posture } from './peerMessages';

/** By which yes somebody may be here. */
export type Pass = 'accepted' | 'guest' | 'unattended' | 'autoAccept';

type Stage = 'asks' | 'awaitsCapture' | 'comingUp' | 'in' | 'gone';

const STALLED_ADMISSION_TTL_MS = 600_000;

/** How long each lasts at most, but for the question. A connection to which the viewer never sent a candidate
 * neither comes up nor fails. Of whoever has gone, unfinished uploads are kept: nobody can tell a lost line
 * from a viewer who has left, and the viewer may notice the loss up to a minute later than the phone. */
const LONGEST_MS: Record<Exclude<Stage, 'asks'>, number> = {
  awaitsCapture: STALLED_ADMISSION_TTL_MS,
  comingUp: 60_000,
  in: Number.POSITIVE_INFINITY,
  gone: LONGEST_RECONNECTION_MS + 60_000,
};

/** Whoever was let in and keeps trying to come is a stranger again once the phone's user may have forgotten. */
const LONGEST_WAY_MS = 600_000;

/** A yes outlives its connection: a viewer lets the old one go before it asks for a new one, and would
 * otherwise be a stranger. Where the line was lost, or never came up, that takes longer. */
const REMEMBERED_MS = 10_000;
export const REMEMBERED_ON_LOST_LINE_MS = 30_000;

export class Visitor {
  /** With what an earlier one told besides. */
  readonly request: ConnectionRequest;
  /** The viewer's candidates, until there is a peer to take them. */
  readonly ice: IceCandidate[];
  peer: MobileViewerPeer | null = null;
  /** Null until somebody, or a rule, has said yes, and again once somebody has said no. */
  pass: Pass | null = null;
  posture: Posture = { viewOnly: false, permLevel: 'full' };
  /** The capture could not be had for it; it is asked for again with the next one. */
  isStalled = false;
  /** Its connection has come up, so it is counted, shown and in the audit log, also while a new connection
   * takes the place of the last one. */
  isShown = false;
  /** It was in, and may have left unfinished uploads. */
  hasBeenIn = false;
  /** Once it has gone. */
  rememberedMs = REMEMBERED_MS;
  #stage: Stage = 'asks';
  #since = Date.now();
  /** When its way in began, with all the requests that it took. */
  #setOutAt = Date.now();

  constructor(request: ConnectionRequest, before?: Visitor) {
    this.ice = before?.request === request ? before.ice : [];
    this.request = {
      ...request,
      requesterEmail: request.requesterEmail ?? before?.request.requesterEmail,
      brandingOrgId: request.brandingOrgId ?? before?.request.brandingOrgId,
    };
    if (before?.stage === 'asks') this.#since = before.#since;
    this.hasBeenIn = before?.hasBeenIn === true;
    if (!before?.isWelcome) return;
    this.pass = before.pass;
    this.isShown = before.isShown;
    if (before.stage !== 'in') this.#setOutAt = before.#setOutAt;
    this.posture = before.posture;
  }

  /** Under which its uploads are kept. */
  get name(): string {
    const { viewerId, hostId } = this.request;
    return JSON.stringify([viewerId, hostId ?? null]);
  }

  get stage(): Stage {
    return this.#stage;
  }

  /** Trying again at the same one takes nobody back to its beginning. */
  set stage(stage: Stage) {
    if (stage === this.#stage) return;
    this.#stage = stage;
    this.#since = Date.now();
  }

  /** It came in by the yes of somebody at the phone, who can compare a safety code. */
  get isAttended(): boolean {
    return this.pass === 'accepted';
  }

  /** Whether its yes holds for a new request, too. */
  get isWelcome(): boolean {
    if (!this.pass) return false;
    const now = Date.now();
    if (this.stage === 'gone') return Math.abs(now - this.#since) < this.rememberedMs;
    const isThere = this.isShown || this.stage === 'in';
    return isThere || Math.abs(now - this.#setOutAt) < LONGEST_WAY_MS;
  }

  /** A clock that was set back tells nothing of how long it has been. */
  isOverdue(now: number, consentTimeoutMs: number): boolean {
    const longest = this.stage === 'asks' ? consentTimeoutMs : LONGEST_MS[this.stage];
    return Math.abs(now - this.#since) >= longest;
  }

  /** Under the same viewer's ID. Without an account nobody can be told from another. */
  isSamePerson({ viewerId, hostId }: ConnectionRequest): boolean {
    return this.request.viewerId === viewerId && memeCompte(this.request.hostId, hostId);
  }
}
