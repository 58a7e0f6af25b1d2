// Asks on the secure desktop whether a program may change the computer. Ordinary input doesn't reach
// it: the agent answers for the viewer, or somebody does at the computer itself.
import type { Cover } from '../desktop/Desktop.ts';
import type { Display } from '../desktop/Display.ts';
import {
  ACCENT,
  fillRounded,
  PAPER,
  type Painter,
  strokeRounded,
  write,
} from '../desktop/paint.ts';

export class ElevationPrompt implements Cover {
  readonly secure = 'prompt';
  readonly #program: string;

  constructor(program: string) {
    this.#program = program;
  }

  paint(g: Painter, { width, height, isPrimary }: Display): void {
    g.fillStyle = 'rgba(22, 30, 38, 0.72)';
    g.fillRect(0, 0, width, height);
    if (!isPrimary) return;
    const box = { x: width / 2 - 300, y: height / 2 - 170, width: 600, height: 340 };
    const middle = width / 2;
    fillRounded(g, box, 14, PAPER);
    fillRounded(g, { ...box, height: 12 }, 6, ACCENT);
    write(g, 'May this program change the computer?', middle, box.y + 70, {
      align: 'center',
      size: 24,
      bold: true,
    });
    write(g, this.#program, middle, box.y + 130, { align: 'center', size: 20 });
    write(g, 'An administrator has to answer.', middle, box.y + 170, { align: 'center' });
    for (const [index, label] of ['Yes', 'No'].entries()) {
      const button = { x: box.x + 40 + index * 270, y: box.y + 240, width: 250, height: 56 };
      fillRounded(g, button, 8, '#ffffff');
      strokeRounded(g, button, 8, '#b5b0a5');
      write(g, label, button.x + 125, button.y + 28, { align: 'center', size: 19 });
    }
  }
}
