// Serves the viewers' requests for the phone's state: one at a time, with a rest in between.
import { messageOf } from '#/files/engine/errors';
import { collectMobileHostTelemetry } from './deviceStateReport';

const REST_MS = 3000;
const TOO_SOON = 'Collecte déjà en cours ou trop fréquente — réessayez dans quelques secondes.';

export class TelemetryDesk {
  readonly #collect: () => Promise<string>;
  #isCollecting = false;
  #endedAt = Number.NEGATIVE_INFINITY;

  constructor(collect = collectMobileHostTelemetry) {
    this.#collect = collect;
  }

  /** A request that comes too soon is refused, not queued. */
  async serve(answer: (telemetry: string, error?: string) => void): Promise<void> {
    if (this.#isCollecting || Math.abs(Date.now() - this.#endedAt) < REST_MS) {
      answer('', TOO_SOON);
      return;
    }
    this.#isCollecting = true;
    try {
      answer(await this.#collect());
    } catch (failure) {
      answer('', messageOf(failure));
    } finally {
      this.#isCollecting = false;
      this.#endedAt = Date.now();
    }
  }
}
