// A ball that runs along the display's upper edge, so that no two frames are the same.
import type { Painter } from './paint.ts';

const ROUND_MS = 4000;

export function paintRunner(g: Painter, width: number): void {
  g.fillStyle = '#e2725b';
  g.beginPath();
  g.arc(width * ((Date.now() % ROUND_MS) / ROUND_MS), 30, 20, 0, 2 * Math.PI);
  g.fill();
}
