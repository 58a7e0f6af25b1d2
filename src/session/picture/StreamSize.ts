// How large the picture of a live stream is. A screen tells its own size, in which the pointer moves; what
// is only seen has the shape of the video.
import { cameraSize } from '#/platform/picture/StreamView';
import type { FrameSize } from '../geometry/pictureRect';
import type { Viewport } from '../geometry/Viewport';

/** What the picture shows: a phone's camera, or a screen that may be touched or not. */
export type StreamSource = 'camera' | 'seenScreen' | 'controlledScreen';

export class StreamSize {
  readonly #viewport: Pick<Viewport, 'setFrame'>;
  #screen: FrameSize | null = null;
  #video: FrameSize | null = null;
  /** The camera's video had it last, and it says nothing of the screen. */
  #cameraVideo: FrameSize | null = null;
  #source: StreamSource = 'controlledScreen';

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

  setSource(source: StreamSource): void {
    if (this.#source === 'camera') this.#cameraVideo = this.#video;
    this.#source = source;
    this.#tell();
  }

  #tell(): void {
    const size = this.#size();
    if (size) this.#viewport.setFrame(size.w, size.h);
  }

  #size(): FrameSize | null {
    const [screen, video] = [this.#screen, this.#video];
    if (this.#source === 'camera' && video) return cameraSize(video, screen);
    const isOfScreen = this.#source === 'seenScreen' && video !== this.#cameraVideo;
    return isOfScreen && screen && video ? inShapeOf(video, screen) : screen;
  }
}

/** A phone that is turned while its user is in another app sends a turned video, and can't tell its size. */
function inShapeOf(video: FrameSize, screen: FrameSize): FrameSize {
  const scale = Math.max(screen.w, screen.h) / Math.max(video.w, video.h);
  return { w: Math.round(video.w * scale), h: Math.round(video.h * scale) };
}
