// Keeps the relay's credentials valid, for a viewer's session and for a phone that hosts.
import { errorForLog } from '#/api/ApiError';
import { renewTurnIceServers, TURN_REFRESH_INTERVAL_MS } from '#/api/iceServers';
import { Timer } from '#/common/Timer';
import type { IceServer } from '#/platform/webrtc/peerTypes';

/** Whoever begins without the service's relay asks again soon, and then ever less often. */
const FIRST_RETRY_MS = 15_000;

export class TurnRefresh {
  #hasRelay: boolean;
  #retryMs = FIRST_RETRY_MS;
  #isOver = false;
  readonly #use: (servers: IceServer[]) => void;
  readonly #ask: () => Promise<IceServer[]>;
  readonly #turnRefreshTimer = new Timer();
  #askedAt = 0;
  #waitMs = 0;

  constructor(
    hasRelay: boolean,
    use: (servers: IceServer[]) => void,
    ask: () => Promise<IceServer[]> = renewTurnIceServers,
  ) {
    this.#hasRelay = hasRelay;
    this.#use = use;
    this.#ask = ask;
  }

  start(): void {
    if (this.#hasRelay) this.#wait();
    else void this.#refreshTurnCredentials();
  }

  /** For a phone in the background, where timers stand still. */
  catchUp(now: number): void {
    const isDue = Math.abs(now - this.#askedAt) >= this.#waitMs;
    if (this.#turnRefreshTimer.isRunning && isDue) void this.#refreshTurnCredentials();
  }

  stop(): void {
    this.#isOver = true;
    this.#turnRefreshTimer.stop();
  }

  #wait(): void {
    this.#askedAt = Date.now();
    this.#waitMs = this.#hasRelay ? TURN_REFRESH_INTERVAL_MS : this.#retryMs;
    this.#retryMs = Math.min(2 * this.#retryMs, TURN_REFRESH_INTERVAL_MS);
    this.#turnRefreshTimer.start(this.#waitMs, () => void this.#refreshTurnCredentials());
  }

  async #refreshTurnCredentials(): Promise<void> {
    this.#turnRefreshTimer.stop();
    try {
      const servers = await this.#ask();
      if (this.#isOver) return;
      this.#hasRelay = true;
      this.#use(servers);
    } catch (error) {
      console.warn(
        '[TURN] Refresh périodique échoué, credentials actuels conservés:',
        errorForLog(error),
      );
    }
    if (!this.#isOver) this.#wait();
  }
}
