// The one place that decides whether a session is up, says so, and has it brought back when it isn't.
// Everybody else only tells it what has happened.
import type { ConnectionStatus } from './CallbackSlots';
import { type Attempts, Reconnection, type Verdicts } from './reconnection/Reconnection';

type Status = ConnectionStatus['status'];

/** For this long a link may be dead before it shows, and still take what it is given. */
export const UNNOTICED_MS = 15_000;

/** For this long a session is kept for whoever is away: a computer that installs updates as it restarts,
 * or a viewer who has the customer on the phone. */
const LONGEST_ABSENCE_MS = 30 * 60_000;

/** What there is to know of a session, and what can be done for it. */
export interface LiveSession extends Attempts {
  /** Whether the peer connection carries anything right now. */
  carries(): boolean;
  /** An administrator has the word. */
  isOnHold(): boolean;
  /** "lost": the signalling line was down since the request left, and its answer may have come then. */
  answer(): 'awaited' | 'lost' | 'heard';
  /** Repeats a request that has never led to a session. */
  askAgain(): void;
  /** A file is on its way, or waits to go on. */
  hasTransfer(): boolean;
  /** Ends the session as failed. */
  giveUp(): void;
  announce(status: Status): void;
  watchQuality(on: boolean): void;
}

export class Liveness implements Verdicts {
  readonly reconnection: Reconnection;
  readonly #session: LiveSession;
  /** Null while there is no request, or the host has ended it. */
  #status: Status | null = null;
  #wasUp = false;
  #isSuspended = false;
  #leftAt = 0;
  /** Until then, a link that is found dead was lost while its viewer was away for long. */
  #isStaleUntil = 0;
  /** The host may be away until then. */
  #restartEndsAt = 0;

  constructor(session: LiveSession) {
    this.#session = session;
    this.reconnection = new Reconnection(session, this);
  }

  /** Whether the session has been up since it was asked for. */
  get wasUp(): boolean {
    return this.#wasUp;
  }

  get isSuspended(): boolean {
    return this.#isSuspended;
  }

  isUp(): boolean {
    return this.#session.carries();
  }

  mayTry(): boolean {
    return this.#status !== null && !this.#isSuspended && !this.#session.isOnHold();
  }

  begin(): void {
    this.#wasUp = false;
    this.#isStaleUntil = 0;
    this.report('connecting');
  }

  /** Nothing brings the session back from here. Whoever ends it says how. */
  end(): void {
    this.#status = null;
    this.reconnection.reset();
  }

  report(status: Status): void {
    this.#status = status;
    this.#session.announce(status);
  }

  onUp(): void {
    this.#wasUp = true;
    this.reconnection.reset();
    this.report('connected');
    if (!this.#isSuspended) this.#session.watchQuality(true);
  }

  /** The peer connection came or went, or its control channel closed. */
  onLinkChange(): void {
    if (this.isUp()) this.onUp();
    else this.#onDown();
  }

  /** The signalling line is there again; an attempt that waits for it goes on by itself. */
  onLineBack(): void {
    if (!this.reconnection.hasBegun) this.#review();
  }

  /** Another instance of the host has come. */
  onHostReplaced(): void {
    if (this.mayTry() && !this.reconnection.isInFlight) this.reconnection.startOver();
  }

  /** The host was told to restart. */
  awaitRestart(): void {
    this.#restartEndsAt = Date.now() + LONGEST_ABSENCE_MS;
  }

  isRestartAwaited(): boolean {
    return Date.now() < this.#restartEndsAt;
  }

  suspend(): void {
    if (this.#isSuspended) return;
    this.#isSuspended = true;
    this.#leftAt = Date.now();
    this.#session.watchQuality(false);
    this.reconnection.endStep();
  }

  resume(): void {
    if (!this.#isSuspended) return;
    this.#isSuspended = false;
    const wasAwayForLong = Date.now() - this.#leftAt > LONGEST_ABSENCE_MS;
    if (wasAwayForLong && !this.#session.hasTransfer())
      this.#isStaleUntil = Date.now() + UNNOTICED_MS;
    this.#review();
  }

  /** Whoever comes back after long may have forgotten the session: nobody is put back into another's
   * device without asking for it. */
  #isStale(): boolean {
    return Date.now() < this.#isStaleUntil;
  }

  /** After a time in which nothing could be heard or tried, the last report may not hold any more. */
  #review(): void {
    if (this.#status === null || this.#isSuspended) return;
    if (this.isUp()) {
      // What was begun for a host that only looked offline would go on with new connections.
      this.reconnection.reset();
      if (this.#status === 'connected') this.#session.watchQuality(true);
      else this.onUp();
      return;
    }
    const answer = this.#session.answer();
    const { hasBegun } = this.reconnection;
    if (answer === 'awaited' && !hasBegun) return;
    const isNextStepDue = hasBegun ? this.#status === 'failed' : answer === 'heard';
    if (isNextStepDue || this.#isStale()) this.#onDown();
    // A look at another app costs no attempt: whoever comes back looks at the session again.
    else if (hasBegun || this.#wasUp) this.reconnection.startOver();
    else this.#session.askAgain();
  }

  #onDown(): void {
    if (this.#isStale()) {
      this.#session.giveUp();
      return;
    }
    this.#session.watchQuality(false);
    this.reconnection.scheduleNextReconnect();
    // A session that is down is not called connected, though no step may begin now, or one has already.
    if (this.#status === 'connected') this.report('reconnecting');
  }
}
