// A field of several lines that takes what is typed.
import type { Clipboard } from '../Clipboard.ts';
import { KEY, type KeyStroke } from './keyboard.ts';
import {
  ACCENT,
  type Area,
  fillRounded,
  LINE,
  type Painter,
  SELECTION,
  strokeRounded,
  widthOf,
  write,
} from './paint.ts';
import {
  type EditedText,
  EMPTY_TEXT,
  insertText,
  pressKey,
  selectedText,
  selectionOf,
} from './textEditing.ts';
import type { Press, Widget } from './Widget.ts';

const SIZE = 20;
const LINE_HEIGHT = 30;
const MARGIN = 16;

interface Row {
  start: number;
  text: string;
}

export class TextField implements Widget {
  readonly name: string;
  readonly area: Area;
  readonly #clipboard: Clipboard;
  #edited: EditedText = EMPTY_TEXT;

  constructor(name: string, area: Area, clipboard: Clipboard) {
    this.name = name;
    this.area = area;
    this.#clipboard = clipboard;
  }

  get text(): string {
    return this.#edited.text;
  }

  get selection(): string {
    return selectedText(this.#edited);
  }

  key(stroke: KeyStroke): void {
    const copies = stroke.control && (stroke.code === KEY.c || stroke.code === KEY.x);
    // Copying has to come before the cut below, which removes the selection. With nothing selected
    // the clipboard keeps what it had.
    if (copies && this.selection) this.#clipboard.copyText(this.selection);
    if (stroke.control && stroke.code === KEY.v) {
      this.#edited = insertText(this.#edited, this.#clipboard.text);
    } else if (stroke.control && stroke.code === KEY.x) {
      this.#edited = insertText(this.#edited, '');
    } else {
      this.#edited = pressKey(this.#edited, stroke);
    }
  }

  press({ x, y, button, count, shift }: Press): void {
    if (button !== 'Left') return;
    const { text } = this.#edited;
    const caret = this.#placeAt(x, y);
    // With Shift the old anchor stays, so the selection stretches from there to the pressed place;
    // without it both ends meet and nothing is selected.
    this.#edited = { text, caret, anchor: shift ? this.#edited.anchor : caret };
    if (count === 2) this.#selectWord(caret);
  }

  drag(x: number, y: number): void {
    // The anchor stays where the press put it, so the selection follows the pointer.
    this.#edited = { ...this.#edited, caret: this.#placeAt(x, y) };
  }

  draw(g: Painter, focused: boolean): void {
    const { area } = this;
    fillRounded(g, area, 6, '#ffffff');
    strokeRounded(g, area, 6, focused ? ACCENT : LINE);
    const { start, end } = selectionOf(this.#edited);
    const rows = this.#visibleRows();
    rows.forEach((row, index) => {
      const left = area.x + MARGIN;
      const top = area.y + MARGIN + index * LINE_HEIGHT;
      // The selection in this row's own columns: for a row that starts at 10, a selection from 4
      // to 15 gives 0 to 5. A row outside the selection gets no more than from, and no mark.
      const from = Math.max(0, start - row.start);
      const to = Math.min(row.text.length, end - row.start);
      if (to > from) {
        const x = left + widthOf(row.text.slice(0, from), SIZE);
        g.fillStyle = SELECTION;
        g.fillRect(x, top, widthOf(row.text.slice(from, to), SIZE), LINE_HEIGHT);
      }
      write(g, row.text, left, top + LINE_HEIGHT / 2, { size: SIZE });
      const column = this.#edited.caret - row.start;
      // Where a long line is wrapped, the end of one row and the start of the next are the same
      // place. The caret is then drawn on the lower row only.
      const isLast = rows[index + 1]?.start !== this.#edited.caret;
      if (focused && column >= 0 && column <= row.text.length && isLast) {
        g.fillStyle = ACCENT;
        g.fillRect(left + widthOf(row.text.slice(0, column), SIZE), top + 3, 2, LINE_HEIGHT - 6);
      }
    });
  }

  #selectWord(place: number): void {
    const { text } = this.#edited;
    // In "one two" place 5 has "t" before it and "wo" after it, so 4 to 7 is selected. Between two
    // spaces both lengths are 0 and nothing is.
    const before = /\S*$/.exec(text.slice(0, place))?.[0].length ?? 0;
    const after = /^\S*/.exec(text.slice(place))?.[0].length ?? 0;
    this.#edited = { text, anchor: place - before, caret: place + after };
  }

  /** The text broken where a line ends or the field does. */
  #rows(): Row[] {
    const room = this.area.width - 2 * MARGIN;
    const rows: Row[] = [];
    let start = 0;
    for (const line of this.#edited.text.split('\n')) {
      let rest = line;
      while (widthOf(rest, SIZE) > room) {
        let fit = rest.length;
        // Stops at 1 even if that character is too wide, so each round takes something off and the
        // outer loop ends.
        while (fit > 1 && widthOf(rest.slice(0, fit), SIZE) > room) fit -= 1;
        // The space stays at the end of the upper row: "ab cdef" with room for 5 characters
        // becomes "ab " and "cdef". A word with no space before it is cut at fit.
        const gap = rest.lastIndexOf(' ', fit - 1) + 1;
        const cut = gap > 0 ? gap : fit;
        rows.push({ start, text: rest.slice(0, cut) });
        start += cut;
        rest = rest.slice(cut);
      }
      rows.push({ start, text: rest });
      // The 1 stands for the line break that split() took out, so start remains a place in the
      // whole text.
      start += rest.length + 1;
    }
    return rows;
  }

  /** As many rows as fit, the caret's among them. */
  #visibleRows(): Row[] {
    const rows = this.#rows();
    const room = Math.floor((this.area.height - 2 * MARGIN) / LINE_HEIGHT);
    const caretRow = rows.findLastIndex(({ start }) => start <= this.#edited.caret);
    // A height of 476 has room for 14 rows; with the caret in row 20, rows 7 to 20 show.
    const first = Math.max(0, caretRow - room + 1);
    return rows.slice(first, first + room);
  }

  #placeAt(x: number, y: number): number {
    const rows = this.#visibleRows();
    const index = Math.floor((y - this.area.y - MARGIN) / LINE_HEIGHT);
    // A pointer above or below the rows, as in a drag, counts as on the first or last visible one.
    const row = rows[Math.max(0, Math.min(rows.length - 1, index))];
    if (!row) return 0;
    const reach = x - this.area.x - MARGIN;
    let column = 0;
    // A character is passed once its right edge is at most 4 pixels beyond the pointer: one 10
    // wide needs a reach of 6.
    while (column < row.text.length && widthOf(row.text.slice(0, column + 1), SIZE) <= reach + 4) {
      column += 1;
    }
    return row.start + column;
  }
}
