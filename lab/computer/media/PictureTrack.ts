// Makes the pictures of a media track from what a display shows, at a size that the encoder keeps up
// with.
import { createCanvas } from '@napi-rs/canvas';
import type { Display } from '../desktop/Display.ts';
import type { Painter } from '../desktop/paint.ts';
import type { Picture } from '../peer/peerMessages.ts';

const FRAME_MS = 1000 / 25;
const HEIGHT = 720;

export class PictureTrack {
  readonly #timer: NodeJS.Timeout;

  constructor(
    display: () => Display,
    paint: (g: Painter, display: Display) => void,
    show: (picture: Picture) => void,
  ) {
    // Most computers never send a track, and start sooner without the library.
    const library = import('@roamhq/wrtc');
    const canvas = createCanvas(1, HEIGHT);
    this.#timer = setInterval(async () => {
      const { nonstandard } = (await library).default;
      const shown = display();
      const scale = HEIGHT / shown.height;
      const width = 2 * Math.round((shown.width * scale) / 2);
      if (canvas.width !== width) canvas.width = width;
      const g = canvas.getContext('2d');
      g.setTransform(scale, 0, 0, scale, 0, 0);
      paint(g, shown);
      const size = { width, height: HEIGHT };
      const i420 = { ...size, data: new Uint8Array((width * HEIGHT * 3) / 2) };
      nonstandard.rgbaToI420({ ...size, data: new Uint8Array(canvas.data()) }, i420);
      show(i420);
    }, FRAME_MS);
  }

  stop(): void {
    clearInterval(this.#timer);
  }
}
