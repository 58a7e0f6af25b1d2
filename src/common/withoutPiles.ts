// A text that somebody else wrote, as it can be drawn.

/** No language puts so many marks on one letter. Tens of thousands hold the device up for seconds, also with
 * unseen characters between them. Letters are left out first: a phone's engine takes several times as long
 * over the others, and a terminal may be drawn twenty times a second. */
const PILED = /(?:(?![\t\n\r -~\p{L}])[\p{M}\p{Cc}\p{Cf}\p{Default_Ignorable_Code_Point}]){11,}/gu;
const MOST_MARKS = 10;

export function withoutPiles(text: string): string {
  return text.replace(PILED, (pile) => [...pile].slice(0, MOST_MARKS).join(''));
}
