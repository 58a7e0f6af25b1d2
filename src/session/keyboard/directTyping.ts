// Typing key by key with the phone's own keyboard: a hidden field catches what the keyboard does to its
// text. The field keeps what was typed, since keyboards compose: 한 comes of three keys and â of two, and
// each key changes what the last one left. So what was typed is told from the text before.
import type { HidInput } from '#/webrtc/channels/hidMessages';
import { pressKey, typeText } from '../keys/keyInputs';

/** Always the first character of the field: with it there, Backspace has something to delete. */
export const CAPTURE_SENTINEL = '\u00a0';

/** Nobody goes back this far, and each key makes the phone measure the whole text. */
const LONG_TEXT = 100;

export type DirectField = {
  text: string;
  /** Until the next key, what the field held when it was put back. That key may come before it has been,
   * and some keyboards go on with a word that the field no longer holds. */
  gone: string | null;
  /** Whether the keyboard may still be at its last word, and give it once more. It is done with what was
   * pasted or swiped, and with all that came before Enter. */
  isWordOpen: boolean;
};

export const UNTOUCHED_FIELD: DirectField = {
  text: CAPTURE_SENTINEL,
  gone: null,
  isWordOpen: false,
};

/** The field once what comes next has nothing to do with what was typed before. */
export function putBack({ text, gone, isWordOpen }: DirectField): DirectField {
  return { text: CAPTURE_SENTINEL, gone: text === CAPTURE_SENTINEL ? gone : text, isWordOpen };
}

/** The field after a change. */
export function afterTyping(text: string, before: DirectField): DirectField {
  const isWordOpen = Math.abs(text.length - before.text.length) === 1;
  const field = { text, gone: null, isWordOpen };
  const isTooLong = text.length > LONG_TEXT && text.endsWith(' ');
  return isTooLong || !text.startsWith(CAPTURE_SENTINEL) ? putBack(field) : field;
}

/**
 * What a change of the field means for the remote machine, or null when it means nothing. With a
 * modifier held, characters become key presses, so that together they make a shortcut.
 */
export function directInputs(
  text: string,
  field: DirectField,
  modifiersHeld: boolean,
): HidInput[] | null {
  const before = textBefore(text, field);
  if (text === before) return null;
  const now = [...text];
  const erased = [...before];
  while (erased.length > 0 && erased[0] === now[0]) {
    erased.shift();
    now.shift();
  }
  return [
    ...erased.flatMap(() => pressKey('Backspace')),
    ...now.flatMap(modifiersHeld ? pressKey : typeText),
  ];
}

/** What a change began from. After the field was put back that is mostly the empty one, but the key may have been
 * faster, or come with the word that the keyboard is still at. A single character is typed anew: "h" after "he"
 * might be a Backspace, but mostly begins the next word. */
function textBefore(text: string, { text: held, gone, isWordOpen }: DirectField): string {
  const isOneCharacter = text.startsWith(CAPTURE_SENTINEL) && [...text].length === 2;
  if (gone === null || isOneCharacter) return held;
  if (isOneKeyOff(text, gone)) return gone;
  const word = CAPTURE_SENTINEL + gone.slice(gone.search(/\S*$/));
  return isWordOpen && (text === word || isOneKeyOff(text, word)) ? word : held;
}

function isOneKeyOff(text: string, other: string): boolean {
  const isRelated = text.startsWith(other) || other.startsWith(text);
  return isRelated && Math.abs([...text].length - [...other].length) === 1;
}
