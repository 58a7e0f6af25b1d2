// A chat that can be drawn, however much the other side writes.

import { withoutPiles } from './withoutPiles';

/** As many as hundreds of lines have when people write them. Far more would hold the device up for as long as
 * they take to draw. */
const MOST_LETTERS = 400_000;

export function newestTexts<Line extends { text: string }>(lines: readonly Line[]): Line[] {
  let letters = 0;
  const firstTooMany = lines.findLastIndex(({ text }) => {
    letters += text.length;
    return letters > MOST_LETTERS;
  });
  return lines.slice(firstTooMany + 1).map((line) => ({ ...line, text: withoutPiles(line.text) }));
}
