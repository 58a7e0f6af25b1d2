// Keyboards of several languages write digits of their own, which no ID and no code has.
const DIGIT = /\p{Nd}/u;

/** Every script has its ten digits in a row, from zero up. */
function asLatin(digit: string): string {
  const code = digit.codePointAt(0) ?? 0;
  let before = 0;
  while (DIGIT.test(String.fromCodePoint(code - before - 1))) before += 1;
  return String(before % 10);
}

export function latinDigits(text: string): string {
  return text.replace(/(?![0-9])\p{Nd}/gu, asLatin);
}
