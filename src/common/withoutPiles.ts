// A text that somebody else wrote, as it can be drawn.

/** No language puts so many marks on one letter. Tens of thousands hold the device up for seconds. */
const PILED = /(?<=[\p{Mn}\p{Me}]{10})[\p{Mn}\p{Me}]+/gu;

export function withoutPiles(text: string): string {
  return text.replace(PILED, '');
}
