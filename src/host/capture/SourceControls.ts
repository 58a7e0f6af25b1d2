// What the user does to the shared source while the run goes on: screen or camera, which camera, and
// its light.
import { Timer } from '#/common/Timer';
import { type TextKey, translate } from '#/i18n/i18n';
import { turnCamera } from '#/platform/capture/media';
import { askCaptureHint } from '#/ui/dialogs/fullScreenCaptureHint';
import type { RunContext } from '../engine/RunContext';
import { makeSessionEvent, pushSessionEvent } from '../events/sessionEvents';
import type { ShareMode } from '../ground/hostState';
import type { CaptureSlot } from './CaptureSlot';
import { shareModeSwitchErrorKey } from './captureFailures';
import { askForHostAudio } from './hostAudio';
import { Torch } from './Torch';

const ERROR_SHOWS_MS = 8000;
/** The other camera needs this long to open. */
const PROBE_AFTER_TURN_MS = 600;

export class SourceControls {
  readonly torch: Torch;
  readonly #run: RunContext;
  readonly #slot: CaptureSlot;
  readonly #errorTimer = new Timer();
  #isTurning = false;

  constructor(run: RunContext, slot: CaptureSlot) {
    this.#run = run;
    this.#slot = slot;
    this.torch = new Torch(run, slot);
    run.life.addEventListener('abort', () => this.#errorTimer.stop());
  }

  /** Tells the viewers which source they see. */
  announce(): void {
    this.#run.host.sendVideoSource(this.#slot.mode);
    void this.torch.probe();
  }

  async switchShareMode(target: ShareMode): Promise<void> {
    const { life, publish, values } = this.#run;
    const kept = this.#slot.mode;
    if (this.#slot.isBusy || target === kept) return;

    publish({ shareModeSwitching: true });
    try {
      await this.#slot.switchTo(target, () => this.#prepare(target));
      const event = makeSessionEvent({ kind: 'shareModeChanged', shareMode: target });
      this.#errorTimer.stop();
      publish({
        shareMode: target,
        cameraFacing: this.#slot.facing,
        shareModeError: null,
        sessionEvents: pushSessionEvent(values().sessionEvents, event),
      });
      this.announce();
      console.log(`[HOST] source vidéo basculée à chaud → ${target}`);
    } catch (error) {
      if (life.aborted) {
        console.log('[HOST] bascule de source abandonnée (session arrêtée entre-temps)');
      } else {
        console.log(`[HOST] bascule de source refusée (session conservée sur ${kept}):`, error);
        this.#showError(shareModeSwitchErrorKey(target, error));
        // Its user may have been elsewhere meanwhile, where Android takes the camera.
        if (kept === 'camera') this.#slot.renewIfWanted();
      }
    }
    publish({ shareModeSwitching: false });
  }

  async switchCamera(): Promise<void> {
    const { track, mode, facing, isBusy } = this.#slot;
    if (mode !== 'camera' || !track || isBusy || this.#isTurning) return;
    const otherFacing = facing === 'environment' ? 'user' : 'environment';
    this.#isTurning = true;
    const hasTurned = await turnCamera(track, otherFacing).then(
      () => true,
      () => false,
    );
    this.#isTurning = false;
    if (this.#run.life.aborted || this.#slot.track !== track) return;
    if (!hasTurned) return this.#showError('camera.switchFailed');
    this.#slot.facing = otherFacing;
    this.#run.publish({ cameraFacing: otherFacing });
    void this.torch.probe(PROBE_AFTER_TURN_MS);
  }

  toggleTorch(): void {
    if (this.#slot.mode === 'camera') void this.torch.set(!this.#run.values().torchOn);
  }

  async #prepare(target: ShareMode): Promise<void> {
    if (target !== 'screen') return;
    if (!(await askCaptureHint(this.#run.life))) throw new Error('User cancelled the capture hint');
    await askForHostAudio();
  }

  #showError(key: TextKey): void {
    const { publish } = this.#run;
    publish({ shareModeError: translate(key) });
    this.#errorTimer.start(ERROR_SHOWS_MS, () => publish({ shareModeError: null }));
  }
}
