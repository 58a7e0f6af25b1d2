// Keeps the relay's credentials valid while a session lasts.
import { errorForLog } from '#/api/ApiError';
import { Timer } from '#/common/Timer';
import type { IceServer } from '#/platform/webrtc/peerTypes';
import { renewTurnIceServers, TURN_REFRESH_INTERVAL_MS } from './iceServers';

export class TurnRefresh {
  readonly #use: (servers: IceServer[]) => void;
  readonly #timer = new Timer();

  constructor(use: (servers: IceServer[]) => void) {
    this.#use = use;
  }

  start(): void {
    this.#timer.repeat(TURN_REFRESH_INTERVAL_MS, () => void this.#refresh());
  }

  stop(): void {
    this.#timer.stop();
  }

  async #refresh(): Promise<void> {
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
