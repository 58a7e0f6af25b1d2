// Keeps the relay's credentials valid while a session lasts.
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
  readonly #turnRefreshTimer = new Timer();

  constructor(hasRelay: boolean, use: (servers: IceServer[]) => void) {
    this.#hasRelay = hasRelay;
    this.#use = use;
  }

  start(): void {
    if (this.#hasRelay) this.#wait();
    else void this.#refreshTurnCredentials();
  }

  stop(): void {
    this.#isOver = true;
    this.#turnRefreshTimer.stop();
  }

  #wait(): void {
    const waitMs = this.#hasRelay ? TURN_REFRESH_INTERVAL_MS : this.#retryMs;
    this.#retryMs = Math.min(2 * this.#retryMs, TURN_REFRESH_INTERVAL_MS);
    this.#turnRefreshTimer.start(waitMs, () => void this.#refreshTurnCredentials());
  }

  async #refreshTurnCredentials(): Promise<void> {
    try {
      const servers = await renewTurnIceServers();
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
