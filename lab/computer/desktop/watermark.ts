// Says over the whole picture who looks at it.
import type { Display } from './Display.ts';
import { type Painter, write } from './paint.ts';

export function watermark(g: Painter, { width, height }: Display, identity: string): void {
  if (!identity) return;
  g.save();
  g.globalAlpha = 0.16;
  g.rotate(-0.35);
  // Turning about the top left corner lifts the right side, so rows run on below the display's
  // height and begin left of its edge.
  for (let y = 0; y < height * 1.5; y += 260) {
    for (let x = -height * 0.4; x < width; x += 560) {
      write(g, identity, x, y, { size: 26, colour: '#10222c' });
    }
  }
  g.restore();
}
