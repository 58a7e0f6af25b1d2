// The one place that decides whether a session is up, says so, and has it brought back when it isn't.
// Everybody else only tells it what has happened.
import type { ConnectionStatus } from './CallbackSlots';
import { type Attempts, Reconnection, type Verdicts } from './reconnection/Reconnection';

type Status = ConnectionStatus['status'];

/** A computer may install updates as it restarts. */
const LONGEST_RESTART_MS = 30 * 60_000;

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
    this.#restartEndsAt = Date.now() + LONGEST_RESTART_MS;
  }

  isRestartAwaited(): boolean {
    return Date.now() < this.#restartEndsAt;
  }

  suspend(): void {
    if (this.#isSuspended) return;
    this.#isSuspended = true;
    this.#session.watchQuality(false);
    this.reconnection.endStep();
  }

  resume(): void {
    if (!this.#isSuspended) return;
    this.#isSuspended = false;
    this.#review();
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
    if (isNextStepDue) this.#onDown();
    // A look at another app costs no attempt: whoever comes back looks at the session again.
    else if (hasBegun || this.#wasUp) this.reconnection.startOver();
    else this.#session.askAgain();
  }

  #onDown(): void {
    this.#session.watchQuality(false);
    this.reconnection.scheduleNextReconnect();
    // A session that is down is not called connected, though no step may begin now, or one has already.
    if (this.#status === 'connected') this.report('reconnecting');
  }
}
