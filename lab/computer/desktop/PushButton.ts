// A button that shows how it was pressed.
import {
  ACCENT,
  type Area,
  FAINT_INK,
  fillRounded,
  LINE,
  type Painter,
  strokeRounded,
  write,
} from './paint.ts';
import type { Press, Widget } from './Widget.ts';

export class PushButton implements Widget {
  readonly name: string;
  readonly area: Area;
  readonly presses = { left: 0, right: 0, double: 0 };
  readonly #onPress?: () => void;
  #down = false;

  constructor(name: string, area: Area, onPress?: () => void) {
    this.name = name;
    this.area = area;
    this.#onPress = onPress;
  }

  press({ button, count }: Press): void {
    if (button === 'Right') this.presses.right += 1;
    if (button !== 'Left') return;
    this.#down = true;
    if (count === 2) this.presses.double += 1;
    else this.presses.left += 1;
    this.#onPress?.();
  }

  release(): void {
    this.#down = false;
  }

  draw(g: Painter): void {
    const { area } = this;
    fillRounded(g, area, 8, this.#down ? ACCENT : '#ffffff');
    strokeRounded(g, area, 8, this.#down ? ACCENT : LINE);
    const middle = area.y + area.height / 2;
    const colour = this.#down ? '#ffffff' : undefined;
    if (this.#onPress) {
      write(g, this.name, area.x + area.width / 2, middle, { align: 'center', colour });
      return;
    }
    const { left, right, double } = this.presses;
    write(g, this.name, area.x + area.width / 2, middle - 13, {
      align: 'center',
      size: 20,
      colour,
    });
    write(
      g,
      `left ${left} · right ${right} · double ${double}`,
      area.x + area.width / 2,
      middle + 16,
      {
        align: 'center',
        size: 15,
        colour: this.#down ? '#ffffff' : FAINT_INK,
      },
    );
  }
}
