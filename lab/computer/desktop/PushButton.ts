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
  /** A second line, below the name. */
  note = '';
  readonly #onPress?: () => void;
  #down = false;

  constructor(name: string, area: Area, onPress?: () => void) {
    this.name = name;
    this.area = area;
    this.#onPress = onPress;
    // With no handler the note reads "left 0 · right 0 · double 0" from the start; with one it
    // stays empty.
    if (!onPress) this.#count();
  }

  press({ button, count }: Press): void {
    if (button === 'Right') this.presses.right += 1;
    else if (button === 'Left') {
      this.#down = true;
      // A double click arrives as a press with count 1 and then one with count 2, so it adds 1 to
      // left and 1 to double, and a handler runs twice.
      if (count === 2) this.presses.double += 1;
      else this.presses.left += 1;
      this.#onPress?.();
    }
    if (!this.#onPress) this.#count();
  }

  release(): void {
    // Only the colours change back here, since the handler has already run on the press.
    this.#down = false;
  }

  draw(g: Painter): void {
    const { area, note } = this;
    fillRounded(g, area, 8, this.#down ? ACCENT : '#ffffff');
    strokeRounded(g, area, 8, this.#down ? ACCENT : LINE);
    const middle = { x: area.x + area.width / 2, y: area.y + area.height / 2 };
    const colour = this.#down ? '#ffffff' : undefined;
    // With a note the name moves up 11 and the note sits 13 below the middle; without one the name
    // is centred and the second write has no characters to draw.
    write(g, this.name, middle.x, middle.y - (note ? 11 : 0), { align: 'center', colour });
    write(g, note, middle.x, middle.y + 13, {
      align: 'center',
      size: 14,
      colour: colour ?? FAINT_INK,
    });
  }

  /** A button that does nothing else tells how it was pressed. */
  #count(): void {
    const { left, right, double } = this.presses;
    this.note = `left ${left} · right ${right} · double ${double}`;
  }
}
