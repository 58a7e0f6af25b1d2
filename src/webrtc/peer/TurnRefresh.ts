// Keeps the relay's credentials valid while a session lasts.
import { errorForLog } from '#/api/ApiError';
import { Epoch } from '#/common/Epoch';
import { Timer } from '#/common/Timer';
import type { IceServer } from '#/platform/peerTypes';
import { renewTurnIceServers, TURN_REFRESH_INTERVAL_MS } from './iceServers';

export class TurnRefresh {
  readonly #use: (servers: IceServer[]) => void;
  readonly #timer = new Timer();
  readonly #life = new Epoch();

  constructor(use: (servers: IceServer[]) => void) {
    this.#use = use;
  }

  start(): void {
    this.#timer.repeat(TURN_REFRESH_INTERVAL_MS, () => void this.#refresh(this.#life.watch()));
  }

  stop(): void {
    this.#timer.stop();
    this.#life.end();
  }

  async #refresh(isCurrent: () => boolean): Promise<void> {
    try {
      const servers = await renewTurnIceServers();
      if (isCurrent()) this.#use(servers);
    } catch (error) {
      console.warn(
        '[TURN] Refresh périodique échoué, credentials actuels conservés:',
        errorForLog(error),
      );
    }
  }
}
