// The light of the camera that is shared: whether there is one, and whether it is on. The screen and
// the viewers are told the same.
import { Epoch } from '#/common/Epoch';
import { sleep } from '#/common/sleep';
import { type TorchRefusal, type TorchResult, ZqrTorch } from '#/platform/capture/ZqrTorch';
import type { RunContext } from '../engine/RunContext';
import type { CaptureSlot } from './CaptureSlot';

// A camera that has just opened doesn't know its light yet.
const PROBES = 4;
const PROBE_SPACING_MS = 400;

const LASTING: readonly TorchRefusal[] = ['no_flash', 'not_camera2', 'no_module', 'reflection'];

export class Torch {
  readonly #run: RunContext;
  readonly #slot: CaptureSlot;
  /** Ends when another camera is shared, or none. */
  readonly #camera = new Epoch();

  constructor(run: RunContext, slot: CaptureSlot) {
    this.#run = run;
    this.#slot = slot;
  }

  /** A source that is new begins dark. Looks for its light, after `delayMs`. */
  async probe(delayMs = 0): Promise<void> {
    const { life, publish } = this.#run;
    const isSameCamera = this.#camera.begin();
    const matters = () => isSameCamera() && !life.aborted;
    publish({ torchOn: false, torchError: null });
    if (delayMs > 0) await sleep(delayMs, life);

    let available = false;
    for (let left = PROBES; left > 0 && this.#slot.mode === 'camera' && matters(); left--) {
      const id = this.#slot.track?.id;
      available = !!id && (await ZqrTorch.isTorchAvailable(id));
      if (available || left === 1 || !ZqrTorch.isAvailable) break;
      await sleep(PROBE_SPACING_MS, life);
    }
    if (!matters()) return;
    publish({ torchAvailable: available, ...(!available && { torchOn: false }) });
    this.#tellViewers();
  }

  async set(on: boolean): Promise<void> {
    const { life, publish } = this.#run;
    const isSameCamera = this.#camera.watch();
    const id = this.#slot.track?.id;
    const result: TorchResult = id
      ? await ZqrTorch.setTorch(id, on)
      : { applied: false, reason: 'no_track' };
    if (!isSameCamera() || life.aborted) return;

    console.log(`[torch] natif on=${on}`, result.applied ? 'applied' : `refus: ${result.reason}`);
    if (result.applied) {
      publish({ torchOn: on, torchError: null });
    } else {
      const { reason } = result;
      const isRear = this.#slot.mode === 'camera' && this.#slot.facing === 'environment';
      publish({
        torchError: reason,
        ...(reason === 'no_flash' && isRear && { rearNoFlash: true }),
        ...(LASTING.includes(reason) && { torchAvailable: false }),
      });
    }
    this.#tellViewers();
  }

  #tellViewers(): void {
    const { torchOn, torchAvailable } = this.#run.values();
    this.#run.host.sendTorchState(torchOn, torchAvailable);
  }
}
