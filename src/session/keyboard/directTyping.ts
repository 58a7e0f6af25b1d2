// Typing key by key with the phone's own keyboard: a hidden field catches what the keyboard does to
// its text, and is put back after each change.
import type { HidInput } from '#/webrtc/channels/hidMessages';
import { pressKey, typeCharacter } from '../keys/keyInputs';

/** The field's whole text between two keys: with it there, Backspace has something to delete. */
export const CAPTURE_SENTINEL = '\u00a0';

/** A key that comes sooner than this may find the field not yet put back. */
const RESET_MS = 100;

export type FieldText = { text: string; at: number };

export const UNTOUCHED_FIELD: FieldText = {
  text: CAPTURE_SENTINEL,
  at: Number.NEGATIVE_INFINITY,
};

/**
 * What a change of the field means for the remote machine, or null when it means nothing. With a
 * modifier held, characters become key presses, so that together they make a shortcut.
 */
export function directInputs(
  field: FieldText,
  previous: FieldText,
  modifiersHeld: boolean,
): HidInput[] | null {
  if (field.text === CAPTURE_SENTINEL) return null;
  if (field.text === '') return pressKey('Backspace');
  const characters = [...typedText(field, previous)];
  return characters.flatMap(modifiersHeld ? pressKey : typeCharacter);
}

function typedText({ text, at }: FieldText, previous: FieldText): string {
  const isPutBack = at - previous.at >= RESET_MS || text === previous.text;
  const before = !isPutBack && text.startsWith(previous.text) ? previous.text.length : 0;
  return text.slice(before).replace(CAPTURE_SENTINEL, '');
}
