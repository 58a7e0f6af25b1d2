// Tells every two seconds how good the link is, while it is up and somebody listens.
import { Epoch } from '#/common/Epoch';
import { Timer } from '#/common/Timer';
import {
  classifyQuality,
  type QualityLevel,
  type QualityStats,
  readQualityStats,
  type StatsSource,
} from './linkQuality';

const POLL_MS = 2000;

interface QualityListener {
  isSet(): boolean;
  tell(level: QualityLevel, stats: QualityStats): void;
}

export class QualityPoll {
  readonly #listener: QualityListener;
  readonly #statsInterval = new Timer();
  readonly #polls = new Epoch();
  #externalFps: number | undefined;

  constructor(listener: QualityListener) {
    this.#listener = listener;
  }

  startStatsPolling(source: StatsSource): void {
    if (this.#statsInterval.isRunning || !this.#listener.isSet()) return;
    const isCurrent = this.#polls.begin();
    this.#statsInterval.repeat(POLL_MS, async () => {
      const stats: QualityStats = { ...(await readQualityStats(source)), fps: this.#externalFps };
      if (isCurrent()) this.#listener.tell(classifyQuality(stats), stats);
    });
  }

  stopStatsPolling(): void {
    this.#statsInterval.stop();
    this.#polls.end();
  }

  /** The frames that the screen showed in the last second. */
  reportFps(fps: number): void {
    if (Number.isFinite(fps) && fps >= 0) this.#externalFps = fps;
  }

  forgetFps(): void {
    this.#externalFps = undefined;
  }
}
