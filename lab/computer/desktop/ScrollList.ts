// A long list that follows the wheel and marks the row that was pressed.
import {
  type Area,
  FAINT_INK,
  fillRounded,
  LINE,
  type Painter,
  SELECTION,
  strokeRounded,
  write,
} from './paint.ts';
import type { Press, Widget } from './Widget.ts';

const ROW = 36;
const ROWS_A_STEP = 3;

export class ScrollList implements Widget {
  readonly name: string;
  readonly area: Area;
  readonly #rows: readonly (readonly [string, string])[];
  /**
   * Pixels of the list that lie above the area's upper edge; wheel() keeps it at 0 or more.
   */
  #offset = 0;
  /**
   * No row has index -1, so nothing is marked before the first press.
   */
  #chosen = -1;

  constructor(name: string, area: Area, rows: readonly (readonly [string, string])[]) {
    this.name = name;
    this.area = area;
    this.#rows = rows;
  }

  /** The first row in view, counted from 0. */
  get firstRow(): number {
    return Math.floor(this.#offset / ROW);
  }

  wheel(steps: number): void {
    // 60 rows in a height of 356 give 2160 - 356 = 1804. A list shorter than its area gives a
    // negative number, which the outer Math.max turns into 0.
    const furthest = this.#rows.length * ROW - this.area.height;
    this.#offset = Math.max(0, Math.min(furthest, this.#offset - steps * ROWS_A_STEP * ROW));
  }

  press({ y }: Press): void {
    // With the area at y 64 and an offset of 108, a press at y 100 gives (100 - 64 + 108) / 36 =
    // row 4.
    this.#chosen = Math.floor((y - this.area.y + this.#offset) / ROW);
  }

  draw(g: Painter): void {
    const { x, y, width, height } = this.area;
    g.save();
    fillRounded(g, this.area, 6, '#ffffff');
    g.beginPath();
    g.roundRect(x, y, width, height, 6);
    g.clip();
    // At offset 1804 this starts with row 50, whose top lies 4 pixels above the area and is
    // clipped. Indexes past the last row draw as empty stripes.
    for (let index = this.firstRow; index * ROW < this.#offset + height; index += 1) {
      const [label, detail] = this.#rows[index] ?? ['', ''];
      const top = y + index * ROW - this.#offset;
      g.fillStyle = index === this.#chosen ? SELECTION : index % 2 ? '#f6f4ee' : '#ffffff';
      g.fillRect(x, top, width, ROW);
      write(g, label, x + 14, top + ROW / 2);
      write(g, detail, x + width - 26, top + ROW / 2, {
        align: 'right',
        colour: FAINT_INK,
        size: 15,
      });
    }
    const share = height / (this.#rows.length * ROW);
    const thumb = {
      x: x + width - 11,
      y: y + this.#offset * share + 3,
      width: 7,
      height: height * share - 6,
    };
    fillRounded(g, thumb, 4, '#b5b0a5');
    // Ends the clip, which would otherwise cut into the outline drawn next.
    g.restore();
    strokeRounded(g, this.area, 6, LINE);
  }
}
