// How large the picture of a live stream is. A screen tells its own size, in which the pointer moves; a
// camera shows what the video holds.
import { cameraSize } from '#/platform/picture/StreamView';
import type { FrameSize } from '../geometry/pictureRect';
import type { Viewport } from '../geometry/Viewport';

export class StreamSize {
  readonly #viewport: Pick<Viewport, 'setFrame'>;
  #screen: FrameSize | null = null;
  #video: FrameSize | null = null;
  #isCamera = false;

  constructor(viewport: Pick<Viewport, 'setFrame'>) {
    this.#viewport = viewport;
  }

  readonly takeScreen = (w: number, h: number): void => {
    this.#screen = { w, h };
    this.#tell();
  };

  readonly takeVideo = (video: FrameSize): void => {
    this.#video = video;
    this.#tell();
  };

  forgetVideo(): void {
    this.#video = null;
  }

  setCamera(isCamera: boolean): void {
    this.#isCamera = isCamera;
    this.#tell();
  }

  #tell(): void {
    const shown = this.#isCamera && this.#video;
    const size = shown ? cameraSize(shown, this.#screen) : this.#screen;
    if (size) this.#viewport.setFrame(size.w, size.h);
  }
}
