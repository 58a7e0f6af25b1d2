// The mouse pointer's arrow, its tip at the given place.
import type { Painter } from './paint.ts';

const OUTLINE = [
  [0, 0],
  [0, 25],
  [6, 20],
  [10, 29],
  [14, 27],
  [10, 18],
  [18, 18],
] as const;

export function drawPointer(g: Painter, x: number, y: number): void {
  g.beginPath();
  for (const [dx, dy] of OUTLINE) g.lineTo(x + dx, y + dy);
  g.closePath();
  g.fillStyle = '#ffffff';
  g.fill();
  g.strokeStyle = '#1d252c';
  g.lineWidth = 1.6;
  g.stroke();
}
