// Typing key by key with the phone's own keyboard: a hidden field catches what the keyboard does to its
// text. The field keeps what was typed, since keyboards compose: 한 comes of three keys and â of two, and
// each key changes what the last one left. So what was typed is told from the text before.
import type { HidInput } from '#/webrtc/channels/hidMessages';
import { pressKey, typeCharacter } from '../keys/keyInputs';

/** Always the first character of the field: with it there, Backspace has something to delete. */
export const CAPTURE_SENTINEL = '\u00a0';

/** Nobody goes back this far, and each key makes the phone measure the whole text. */
const LONG_TEXT = 100;

export type DirectField = {
  text: string;
  /** Until the next key, what the field held when it was put back. That key may come before it has been,
   * and some keyboards go on with a word that the field no longer holds. */
  gone: string | null;
};

export const UNTOUCHED_FIELD: DirectField = { text: CAPTURE_SENTINEL, gone: null };

/** The field once what comes next has nothing to do with what was typed before. */
export function putBack({ text, gone }: DirectField): DirectField {
  return { text: CAPTURE_SENTINEL, gone: text === CAPTURE_SENTINEL ? gone : text };
}

/** The field after a change. */
export function afterTyping(text: string): DirectField {
  const field = { text, gone: null };
  const isTooLong = text.length > LONG_TEXT && text.endsWith(' ');
  return isTooLong || !text.startsWith(CAPTURE_SENTINEL) ? putBack(field) : field;
}

/**
 * What a change of the field means for the remote machine, or null when it means nothing. With a
 * modifier held, characters become key presses, so that together they make a shortcut.
 */
export function directInputs(
  text: string,
  { text: held, gone }: DirectField,
  modifiersHeld: boolean,
): HidInput[] | null {
  const before = gone !== null && goesOn(text, gone) ? gone : held;
  if (text === before) return null;
  const now = [...text];
  const erased = [...before];
  while (erased.length > 0 && erased[0] === now[0]) {
    erased.shift();
    now.shift();
  }
  return [
    ...erased.flatMap(() => pressKey('Backspace')),
    ...now.flatMap(modifiersHeld ? pressKey : typeCharacter),
  ];
}

/** Whether a text is one that the field no longer holds, with a key more or less. A single character is
 * typed anew: "h" after "he" might be a Backspace, but mostly begins the next word. */
function goesOn(text: string, gone: string): boolean {
  const isWhole = text.startsWith(CAPTURE_SENTINEL);
  const isAnew = isWhole && [...text].length === 2;
  const isRelated = text.startsWith(gone) || gone.startsWith(text);
  return !isAnew && isRelated && isWhole === gone.startsWith(CAPTURE_SENTINEL);
}
