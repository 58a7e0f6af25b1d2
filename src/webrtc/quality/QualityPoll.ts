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

export interface QualityListener {
  isSet(): boolean;
  tell(level: QualityLevel, stats: QualityStats): void;
}

export class QualityPoll {
  readonly #listener: QualityListener;
  readonly #timer = new Timer();
  readonly #polls = new Epoch();
  #fps: number | undefined;

  constructor(listener: QualityListener) {
    this.#listener = listener;
  }

  start(source: StatsSource): void {
    if (this.#timer.isRunning || !this.#listener.isSet()) return;
    const isCurrent = this.#polls.begin();
    this.#timer.repeat(POLL_MS, async () => {
      const stats: QualityStats = { ...(await readQualityStats(source)), fps: this.#fps };
      if (isCurrent()) this.#listener.tell(classifyQuality(stats), stats);
    });
  }

  stop(): void {
    this.#timer.stop();
    this.#polls.end();
  }

  /** The frames that the screen showed in the last second. */
  reportFps(fps: number): void {
    if (Number.isFinite(fps) && fps >= 0) this.#fps = fps;
  }

  forgetFps(): void {
    this.#fps = undefined;
  }
}
