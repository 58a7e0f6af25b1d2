// Tells whoever sits at the computer that it is about to restart.
import type { Cover } from '../desktop/Desktop.ts';
import type { Display } from '../desktop/Display.ts';
import { type Painter, write } from '../desktop/paint.ts';

export class Restarting implements Cover {
  paint(g: Painter, { width, height }: Display): void {
    g.fillStyle = '#1c2b33';
    g.fillRect(0, 0, width, height);
    g.strokeStyle = '#9cc2bb';
    g.lineWidth = 8;
    g.beginPath();
    g.arc(width / 2, height / 2 - 60, 34, Math.PI * 0.75, Math.PI * 2.25);
    g.stroke();
    write(g, 'Restarting…', width / 2, height / 2 + 30, {
      align: 'center',
      size: 28,
      colour: '#e9efe9',
    });
  }
}
