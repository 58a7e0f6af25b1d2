// Sends what a display shows as a media track, at a size that the encoder keeps up with.
import { createCanvas } from '@napi-rs/canvas';
import wrtc from '@roamhq/wrtc';
import type { Display } from '../desktop/Display.ts';
import type { Painter } from '../desktop/paint.ts';

const FRAME_MS = 1000 / 25;
const HEIGHT = 720;

export class PictureTrack {
  readonly track: MediaStreamTrack;
  readonly #timer: NodeJS.Timeout;

  constructor(display: () => Display, paint: (g: Painter, display: Display) => void) {
    const source = new wrtc.nonstandard.RTCVideoSource({ isScreencast: true });
    this.track = source.createTrack();
    const canvas = createCanvas(1, HEIGHT);
    this.#timer = setInterval(() => {
      const shown = display();
      const scale = HEIGHT / shown.height;
      const width = 2 * Math.round((shown.width * scale) / 2);
      if (canvas.width !== width) canvas.width = width;
      const g = canvas.getContext('2d');
      g.setTransform(scale, 0, 0, scale, 0, 0);
      paint(g, shown);
      const size = { width, height: HEIGHT };
      const i420 = { ...size, data: new Uint8Array((width * HEIGHT * 3) / 2) };
      wrtc.nonstandard.rgbaToI420({ ...size, data: new Uint8Array(canvas.data()) }, i420);
      source.onFrame(i420);
    }, FRAME_MS);
  }

  stop(): void {
    clearInterval(this.#timer);
    this.track.stop();
  }
}
