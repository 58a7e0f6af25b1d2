// Rests the screen capture and its sound while nobody watches. The user's consent to the capture is
// kept, so the next viewer needs no new question from Android.
import { TaskChain } from '#/common/TaskChain';
import { ScreenRecord } from '#/platform/capture/ScreenRecord';
import { ZqrAudio } from '#/platform/sound/ZqrAudio';
import { safeErrorMessage } from './captureFailures';

type PausedCapture = {
  /** Ends with the run: steps that still wait then do nothing. */
  life: AbortSignal;
  hasCapture: () => boolean;
  canPause: () => boolean;
  isCaptureDead: () => Promise<boolean>;
  startAudio: () => Promise<void>;
};

export class CapturePause {
  readonly #capture: PausedCapture;
  readonly #steps = new TaskChain();
  // Sound may take seconds to start, and no viewer waits for it.
  readonly #soundSteps = new TaskChain();
  #isIdle = true;
  /** Null until something was applied to this capture. */
  #isPaused: boolean | null = null;

  constructor(capture: PausedCapture) {
    this.#capture = capture;
  }

  /** Ends when the picture runs or rests as asked. */
  setIdle(idle: boolean): Promise<void> {
    this.#isIdle = idle;
    return this.#queue(() => this.#apply());
  }

  captureReplaced(): Promise<void> {
    return this.#queue(() => {
      this.#isPaused = null;
      return this.#apply();
    });
  }

  #queue(step: () => Promise<void>): Promise<void> {
    return this.#steps.run(step).catch((error) => {
      console.log(`[HOST] pause/reprise de la capture : ${safeErrorMessage(error)}`);
    });
  }

  async #apply(): Promise<void> {
    const { life, hasCapture, canPause, isCaptureDead } = this.#capture;
    if (life.aborted || !hasCapture()) return;
    const wanted = this.#isIdle && canPause();
    const before = this.#isPaused;
    if (wanted === before) return;
    this.#isPaused = wanted;

    if (wanted) {
      console.log(
        (await ScreenRecord.setHostCapturePaused(true))
          ? '[HOST] capture en pause (aucun viewer) — projection gardée'
          : '[HOST] pause de la capture indisponible au natif — son coupé seulement',
      );
      return this.#setSound(false);
    }
    if (before) {
      if (await isCaptureDead()) {
        const when = this.#isIdle ? "à l'arrivée d'un viewer" : 'demandée';
        console.log(`[HOST] capture morte — nouvelle autorisation Android ${when}`);
        return this.#setSound(false);
      }
      if (life.aborted) return;
      await ScreenRecord.setHostCapturePaused(false);
      console.log('[HOST] capture reprise (viewer arrivé) — sans boîte système');
    }
    this.#setSound(true);
  }

  #setSound(on: boolean): void {
    const { life, startAudio } = this.#capture;
    const step = async () => {
      if (!life.aborted) await ZqrAudio.stopCapture();
      if (on && !life.aborted) await startAudio();
    };
    this.#soundSteps.run(step).catch((error) => {
      console.log(`[HOST] pause/reprise de la capture (son) : ${safeErrorMessage(error)}`);
    });
  }
}
