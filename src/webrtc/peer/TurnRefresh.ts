// Keeps the relay's credentials valid while a session lasts.
import { errorForLog } from '#/api/ApiError';
import { renewTurnIceServers, TURN_REFRESH_INTERVAL_MS } from '#/api/iceServers';
import { Timer } from '#/common/Timer';
import type { IceServer } from '#/platform/webrtc/peerTypes';

export class TurnRefresh {
  /** The session begins with the service's relay; else it is asked for at once. */
  readonly #hadRelay: boolean;
  readonly #use: (servers: IceServer[]) => void;
  readonly #turnRefreshTimer = new Timer();

  constructor(hadRelay: boolean, use: (servers: IceServer[]) => void) {
    this.#hadRelay = hadRelay;
    this.#use = use;
  }

  start(): void {
    if (!this.#hadRelay) void this.#refreshTurnCredentials();
    this.#turnRefreshTimer.repeat(
      TURN_REFRESH_INTERVAL_MS,
      () => void this.#refreshTurnCredentials(),
    );
  }

  stop(): void {
    this.#turnRefreshTimer.stop();
  }

  async #refreshTurnCredentials(): Promise<void> {
    try {
      this.#use(await renewTurnIceServers());
    } catch (error) {
      console.warn(
        '[TURN] Refresh périodique échoué, credentials actuels conservés:',
        errorForLog(error),
      );
    }
  }
}
