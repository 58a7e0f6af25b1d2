// Brings a lost connection back, one attempt at a time: first over new roads on the same peer
// connection, then with new ones after growing delays, until the ladder is used up.
import { Epoch } from '#/common/Epoch';
import { Timer } from '#/common/Timer';
import { ReconnectController, SIGNALING_WAIT_BUDGET_MS, WATCHDOG_MS } from './ReconnectController';

/** What an attempt needs of the session. Whatever waits in between asks `isCurrent` before it goes on. */
export interface Attempts {
  /** False when there is nothing to restart, or no line on which to say so. */
  restartIce(isCurrent: () => boolean): Promise<boolean>;
  requestAgain(isCurrent: () => boolean): Promise<void>;
  waitForSignalling(
    budgetMs: number,
    isCurrent: () => boolean,
  ): Promise<'pret' | 'annule' | 'expire'>;
  cancelWaits(): void;
}

/** Whoever decides where the session stands. */
export interface Verdicts {
  /** False while no step may begin. */
  mayTry(): boolean;
  isUp(): boolean;
  isRestartAwaited(): boolean;
  report(status: 'reconnecting' | 'failed'): void;
  /** The connection was up all the while, or is again. */
  onUp(): void;
}

export class Reconnection {
  readonly #session: Attempts;
  readonly #liveness: Verdicts;
  readonly #ladder = new ReconnectController();
  readonly #step = new Epoch();
  readonly #reconnectTimer = new Timer();
  /** Runs from the moment that an attempt has asked the other side. */
  readonly #watchdogTimer = new Timer();
  #reconnectInFlight = false;
  #hasBegun = false;

  constructor(session: Attempts, liveness: Verdicts) {
    this.#liveness = liveness;
    this.#session = session;
  }

  get isInFlight(): boolean {
    return this.#reconnectInFlight;
  }

  /** Whether anything was tried since the last `reset`, also when nothing is left to try. */
  get hasBegun(): boolean {
    return this.#hasBegun;
  }

  /** Takes the next step, unless one is under way. */
  scheduleNextReconnect(): void {
    if (this.#reconnectInFlight || !this.#liveness.mayTry()) return;
    const step = this.#ladder.nextStep();
    if (step.kind === 'abandon') {
      console.warn('[WebRTC] Reconnexion abandonnée après backoff complet');
      this.#liveness.report('failed');
      return;
    }
    const isCurrent = this.#begin();
    // Whether a host is still there is asked over the server, while the line to it may carry as before.
    if (!this.#liveness.isUp()) this.#liveness.report('reconnecting');
    // Whoever heard this may have ended the session right away.
    if (!isCurrent()) return;
    if (step.kind === 'iceRestart') {
      void this.#attempt(isCurrent, () => this.#session.restartIce(isCurrent));
    } else {
      console.info(`[WebRTC] next attempt in ${step.delayMs} ms`);
      this.#reconnectTimer.start(step.delayMs, () => void this.#attemptFullReconnect(isCurrent));
    }
  }

  /** Starts over at once, without a step of the ladder. */
  startOver(): void {
    this.reset();
    const isCurrent = this.#begin();
    this.#liveness.report('reconnecting');
    void this.#attemptFullReconnect(isCurrent);
  }

  /** The other side turned the attempt down. An answer to an attempt that is over counts for nothing. */
  attemptRefused(): void {
    if (!this.#watchdogTimer.isRunning) return;
    if (this.#liveness.isRestartAwaited()) this.#ladder.keepStep();
    this.#moveOn();
  }

  /** Ends the step under way, if any; the ladder keeps its place. */
  endStep(): void {
    this.#step.end();
    this.#reconnectTimer.stop();
    this.#watchdogTimer.stop();
    this.#reconnectInFlight = false;
    this.#session.cancelWaits();
  }

  reset(): void {
    this.endStep();
    this.#hasBegun = false;
    this.#ladder.reset();
  }

  #begin(): () => boolean {
    this.#hasBegun = true;
    this.#reconnectInFlight = true;
    return this.#step.begin();
  }

  async #attemptFullReconnect(isCurrent: () => boolean): Promise<void> {
    const signalling = await this.#session.waitForSignalling(SIGNALING_WAIT_BUDGET_MS, isCurrent);
    if (!isCurrent()) return;
    if (signalling === 'expire') {
      console.warn('[WebRTC] Signalisation toujours coupée au terme du budget — abandon');
      this.#ladder.epuiser();
      this.#moveOn();
      return;
    }
    await this.#attempt(isCurrent, async () => {
      await this.#session.requestAgain(isCurrent);
      return true;
    });
  }

  async #attempt(isCurrent: () => boolean, ask: () => Promise<boolean>): Promise<void> {
    let asked = false;
    try {
      asked = await ask();
    } catch (error) {
      console.warn('[WebRTC] reconnection attempt failed:', error);
    }
    if (!isCurrent()) return;
    if (asked) this.#watchdogTimer.start(WATCHDOG_MS, () => this.#moveOn());
    else this.#moveOn();
  }

  #moveOn(): void {
    this.endStep();
    if (this.#liveness.isUp()) this.#liveness.onUp();
    else this.scheduleNextReconnect();
  }
}
