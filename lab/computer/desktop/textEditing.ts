// What a key does to a text with a caret and a selection.
import { KEY, type KeyStroke } from './keyboard.ts';

/**
 * Both places count UTF-16 units from 0 to text.length, and the caret may lie on either side of
 * the anchor.
 */
export interface EditedText {
  text: string;
  caret: number;
  /** Where the selection began; the caret's own place when nothing is selected. */
  anchor: number;
}

/**
 * Can be shared as a start, because the functions here return new objects and don't change the one
 * they get.
 */
export const EMPTY_TEXT: EditedText = { text: '', caret: 0, anchor: 0 };

export function selectionOf({ caret, anchor }: EditedText): { start: number; end: number } {
  return { start: Math.min(caret, anchor), end: Math.max(caret, anchor) };
}

export function selectedText(edited: EditedText): string {
  const { start, end } = selectionOf(edited);
  return edited.text.slice(start, end);
}

/**
 * Typing, pasting and deleting all come through here. In "abcd" with 1 to 3 selected, "x" gives
 * "axd" with the caret at 2; an empty string just removes the selection.
 */
export function insertText(edited: EditedText, inserted: string): EditedText {
  const { start, end } = selectionOf(edited);
  const text = edited.text.slice(0, start) + inserted + edited.text.slice(end);
  const caret = start + inserted.length;
  return { text, caret, anchor: caret };
}

export function pressKey(edited: EditedText, stroke: KeyStroke): EditedText {
  const { text, caret } = edited;
  if (stroke.control && stroke.code === KEY.a) return { text, caret: text.length, anchor: 0 };
  if (stroke.text !== undefined) return insertText(edited, stroke.text);

  const target = moveCaret(edited, stroke);
  // Compared with undefined because 0 is a real target.
  if (target !== undefined)
    return { text, caret: target, anchor: stroke.shift ? edited.anchor : target };

  switch (stroke.code) {
    case KEY.enter:
      return insertText(edited, '\n');
    case KEY.backspace:
      // With nothing selected, the character before the caret is selected and then removed. At
      // place 0 that selection is empty and the text stays.
      return selectedText(edited)
        ? insertText(edited, '')
        : insertText({ text, caret, anchor: before(text, caret) }, '');
    case KEY.delete:
      return selectedText(edited)
        ? insertText(edited, '')
        : insertText({ text, caret, anchor: after(text, caret) }, '');
    default:
      return edited;
  }
}

function moveCaret(edited: EditedText, stroke: KeyStroke): number | undefined {
  const { text, caret } = edited;
  const { start, end } = selectionOf(edited);
  // A plain arrow goes to the selection's edge and no further: with 1 to 3 selected, Left gives 1
  // and Right gives 3.
  const leaveSelection = start !== end && !stroke.shift;
  const lineStart = startOfLine(text, caret);
  const lineEnd = endOfLine(text, caret);
  const column = caret - lineStart;
  switch (stroke.code) {
    case KEY.left:
      return leaveSelection ? start : before(text, caret);
    case KEY.right:
      return leaveSelection ? end : after(text, caret);
    case KEY.home:
      return stroke.control ? 0 : lineStart;
    case KEY.end:
      return stroke.control ? text.length : lineEnd;
    case KEY.up: {
      if (lineStart === 0) return 0;
      const above = startOfLine(text, lineStart - 1);
      // In "abc\ndef" the caret at 6 has column 2 and goes to 2. A shorter line above stops it at
      // that line's end, and the old column is not remembered.
      return Math.min(above + column, lineStart - 1);
    }
    case KEY.down:
      if (lineEnd === text.length) return lineEnd;
      return Math.min(lineEnd + 1 + column, endOfLine(text, lineEnd + 1));
    default:
      return undefined;
  }
}

function startOfLine(text: string, from: number): number {
  // lastIndexOf takes -1 as 0, so without the check a text that begins with a line break would
  // give 1 for place 0.
  return from === 0 ? 0 : text.lastIndexOf('\n', from - 1) + 1;
}

function endOfLine(text: string, from: number): number {
  const end = text.indexOf('\n', from);
  return end < 0 ? text.length : end;
}

// A character outside the basic plane takes two places and is never cut in half.

function before(text: string, place: number): number {
  // In "a😀b" the emoji starts at 1, so from place 3 the step is 2 and leads to 1.
  const wide = place > 1 && (text.codePointAt(place - 2) ?? 0) > 0xffff;
  return Math.max(0, place - (wide ? 2 : 1));
}

function after(text: string, place: number): number {
  return Math.min(text.length, place + ((text.codePointAt(place) ?? 0) > 0xffff ? 2 : 1));
}
