// Brings a lost socket back where the library won't: after the server has shown it the door, and when
// the library's own timers are frozen or it has given up.
import type { RenewResult } from '#/api/ApiError';
import { Epoch } from '#/common/Epoch';
import { Timer } from '#/common/Timer';
import { isOverdue } from './heartbeat';

const SERVER_RECONNECT_MAX_MS = 30_000;
const REPRISE_FORCEE_APRES_MS = 15_000;
/** A little more than the library gives a transport to open. */
const OUVERTURE_EN_VOL_MAX_MS = 21_000;
/** Attempts that wait for nothing follow each other at once, so there are few between two pongs. */
const HASTY_ATTEMPTS = 3;

type Line = {
  isOpening(): boolean;
  open(): void;
  reopen(): void;
  renewToken(): Promise<RenewResult>;
  giveUp(): void;
};

type LinkResumeState = {
  deconnecteDepuis: number;
  derniereTentativeAt: number;
  ouvertureEnCours: boolean;
};

function serverReconnectDelayMs(kicks: number): number {
  return Math.min(SERVER_RECONNECT_MAX_MS, 1000 * 2 ** (kicks - 1));
}

function doitForcerReprise(state: LinkResumeState, now: number): boolean {
  const since = now - Math.max(state.deconnecteDepuis, state.derniereTentativeAt);
  const patience = state.ouvertureEnCours ? OUVERTURE_EN_VOL_MAX_MS : REPRISE_FORCEE_APRES_MS;
  return since < 0 || since >= patience;
}

export class Recovery {
  readonly #line: Line;
  readonly #serverRetryTimer = new Timer();
  readonly #renewal = new Epoch();
  #serverRetryArmedAt = 0;
  /** Since the last pong. */
  #serverKicks = 0;
  #serverRetryDelayMs = 0;
  #hastyAttempts = 0;
  /** Null while connected, and after a kick until the own attempt begins. */
  #deconnecteDepuis: number | null = null;
  #derniereTentativeAt = 0;

  constructor(line: Line) {
    this.#line = line;
  }

  /** The socket is up, or closed for good: there is nothing to bring back. */
  rest(): void {
    this.#serverRetryTimer.stop();
    this.#renewal.end();
    this.#deconnecteDepuis = null;
    this.#derniereTentativeAt = 0;
  }

  heardPong(): void {
    this.#serverKicks = 0;
    this.#hastyAttempts = 0;
  }

  /** The library tries by itself, as long as its timers run. */
  lost(): void {
    this.#deconnecteDepuis = Date.now();
  }

  attempted(): void {
    this.#derniereTentativeAt = Date.now();
  }

  /** Whether the server has shown the socket the door again, after all that was done about it. */
  get isInVain(): boolean {
    return this.#serverKicks > 0;
  }

  /** The server has kicked the socket, or turned it away at the door. The usual cause is a token that has
   * run out, whatever this phone's clock says of it. */
  scheduleServerReconnect(): void {
    if (this.#serverRetryTimer.isRunning) return;
    this.#deconnecteDepuis = null;
    this.#serverKicks += 1;
    this.#serverRetryArmedAt = Date.now();
    this.#serverRetryDelayMs = serverReconnectDelayMs(this.#serverKicks);
    console.warn(
      `[MVMobileHost] expulsé par le signaling (n° ${this.#serverKicks}) — jeton rafraîchi puis reconnexion dans ${this.#serverRetryDelayMs} ms`,
    );
    this.#serverRetryTimer.start(
      this.#serverRetryDelayMs,
      () => void this.#reconnectAfterServerKick(),
    );
  }

  /** Makes the next attempt now, for a phone on which nothing would ever end the wait for it. */
  hasten(): void {
    const isWaiting = this.#deconnecteDepuis !== null && !this.#line.isOpening();
    if (this.#hastyAttempts >= HASTY_ATTEMPTS || !(this.#serverRetryTimer.isRunning || isWaiting))
      return;
    this.#hastyAttempts += 1;
    if (this.#serverRetryTimer.isRunning) {
      this.#serverRetryTimer.stop();
      void this.#reconnectAfterServerKick();
    } else {
      this.#reopen(Date.now());
    }
  }

  /** What failed on the last network may succeed on this one. */
  foundNetwork(): void {
    this.#hastyAttempts = 0;
  }

  reprendreSiGele(now: number): void {
    if (this.#serverRetryTimer.isRunning) {
      if (!isOverdue(this.#serverRetryArmedAt, this.#serverRetryDelayMs, now)) return;
      this.#serverRetryTimer.stop();
      console.info('[MVMobileHost] reprise forcée (battement natif) — après expulsion');
      void this.#reconnectAfterServerKick();
      return;
    }
    const deconnecteDepuis = this.#deconnecteDepuis;
    if (deconnecteDepuis === null) return;
    const state = {
      deconnecteDepuis,
      derniereTentativeAt: this.#derniereTentativeAt,
      ouvertureEnCours: this.#line.isOpening(),
    };
    if (!doitForcerReprise(state, now)) return;
    const seconds = Math.round((now - deconnecteDepuis) / 1000);
    console.info(
      `[MVMobileHost] reprise forcée (battement natif) — socket déconnecté depuis ${seconds} s`,
    );
    // After the clock was set back, a loss that lies in the future would force every beat.
    this.#deconnecteDepuis = Math.min(deconnecteDepuis, now);
    this.#reopen(now);
  }

  #reopen(now: number): void {
    this.#derniereTentativeAt = now;
    try {
      this.#line.reopen();
    } catch (error) {
      console.warn('[MVMobileHost] reprise forcée échouée:', error);
    }
  }

  async #reconnectAfterServerKick(): Promise<void> {
    const isCurrent = this.#renewal.begin();
    const result = await this.#line.renewToken().catch((): RenewResult => 'transient');
    if (!isCurrent()) return;
    if (result === 'revoked') {
      console.warn(
        '[MVMobileHost] session refusée au rafraîchissement — hôte hors ligne, plus aucune tentative',
      );
      this.#line.giveUp();
      return;
    }
    if (result === 'transient') {
      console.warn(
        '[MVMobileHost] rafraîchissement impossible (réseau ?) — reconnexion tentée avec le jeton courant',
      );
    }
    this.lost();
    this.attempted();
    this.#line.open();
  }
}
