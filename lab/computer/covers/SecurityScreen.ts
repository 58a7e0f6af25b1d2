// What Ctrl+Alt+Del brings up.
import type { Cover } from '../desktop/Desktop.ts';
import type { Display } from '../desktop/Display.ts';
import { KEY, type KeyStroke } from '../desktop/keyboard.ts';
import { type Area, fillRounded, holds, type Painter, write } from '../desktop/paint.ts';

interface Choice {
  label: string;
  act: () => void;
}

export class SecurityScreen implements Cover {
  readonly secure = 'input';
  readonly #choices: readonly Choice[];
  readonly #leave: () => void;

  constructor(choices: readonly Choice[], leave: () => void) {
    this.#choices = [...choices, { label: 'Cancel', act: leave }];
    this.#leave = leave;
  }

  paint(g: Painter, display: Display): void {
    g.fillStyle = '#24404a';
    g.fillRect(0, 0, display.width, display.height);
    if (!display.isPrimary) return;
    this.#choices.forEach(({ label }, index) => {
      const area = this.#areaOf(index, display);
      fillRounded(g, area, 8, '#35555f');
      write(g, label, area.x + area.width / 2, area.y + area.height / 2, {
        align: 'center',
        size: 22,
        colour: '#f3f6f2',
      });
    });
  }

  press(x: number, y: number, display: Display): void {
    this.#choices.find((_, index) => holds(this.#areaOf(index, display), x, y))?.act();
  }

  key({ code }: KeyStroke): void {
    if (code === KEY.escape) this.#leave();
  }

  #areaOf(index: number, { width, height }: Display): Area {
    return { x: width / 2 - 180, y: height / 2 - 130 + index * 84, width: 360, height: 64 };
  }
}
