// The drawn phone as a source of video: it is painted while a capture of it lives and doesn't rest.
import { startWorkerClock } from '../../device/workerClock';
import { offerPlay } from '../../modules/standIns';
import { PhoneModel } from './PhoneModel';
import { paintPhone } from './paintPhone';

const FRAME_MS = 50;
/** With more pixels than 640 × 480, a browser encodes on several threads that spin while they wait for
 * each other: on a busy computer that takes a whole core for each viewer. */
const CAPTURE_SCALE = 0.8;

export class SharedPhone {
  readonly model = new PhoneModel();
  readonly #canvas = document.createElement('canvas');
  readonly #tracks = new Set<MediaStreamTrack>();
  #stopPainting: (() => void) | null = null;
  #isPaused = false;

  constructor() {
    offerPlay('turnPhone', () => this.model.turn());
    // As when the user ends the capture from the system's own notice.
    offerPlay('endScreenCapture', () => {
      for (const track of [...this.#tracks]) {
        track.stop();
        track.dispatchEvent(new Event('ended'));
      }
    });
    offerPlay('readPhone', () => structuredClone({ ...this.model }));
  }

  get isFilmed(): boolean {
    return this.#tracks.size > 0;
  }

  capture(): MediaStream {
    this.#isPaused = false;
    this.#paint();
    const stream = this.#canvas.captureStream();
    for (const track of stream.getVideoTracks()) {
      track.contentHint = 'detail';
      this.#tracks.add(track);
      // A track tells nobody that it was stopped.
      const stop = track.stop.bind(track);
      track.stop = () => {
        stop();
        this.#tracks.delete(track);
        if (this.isFilmed) return;
        this.#stopPainting?.();
        this.#stopPainting = null;
      };
    }
    this.#stopPainting ??= startWorkerClock(FRAME_MS, () => this.#paint());
    return stream;
  }

  /** Gives whether there is a capture to rest. */
  setPaused(paused: boolean): boolean {
    this.#isPaused = paused;
    return this.isFilmed;
  }

  #paint(): void {
    const canvas = this.#canvas;
    const pen = canvas.getContext('2d', { alpha: false });
    if (!pen || this.#isPaused) return;
    const width = Math.round(this.model.size.width * CAPTURE_SCALE);
    const height = Math.round(this.model.size.height * CAPTURE_SCALE);
    if (canvas.width !== width) Object.assign(canvas, { width, height });
    pen.setTransform(CAPTURE_SCALE, 0, 0, CAPTURE_SCALE, 0, 0);
    paintPhone(pen, this.model, performance.now());
  }
}
