// The line in which a text is written with the keyboard's suggestions before it is sent as a whole.
// On an empty line, Enter and Backspace act on the remote machine.
import type { HidInput } from '#/webrtc/channels/hidMessages';
import { pressKey, typeText } from '../keys/keyInputs';

/** Some keyboards report Send twice: an empty line this soon after a text sends nothing. */
const COMPOSER_EMPTY_SUBMIT_GUARD_MS = 500;
/** A Backspace held down to clear the line must not go on deleting on the remote machine. */
const COMPOSER_BACKSPACE_HOLD_MS = 700;

export type ComposerState = {
  text: string;
  lastLocalDeleteAt: number;
  lastTextSentAt: number;
};

type ComposerAction =
  { kind: 'none' } | { kind: 'text'; text: string } | { kind: 'enter' } | { kind: 'backspace' };

export type ComposerStep = { state: ComposerState; action: ComposerAction };

export const INITIAL_COMPOSER_STATE: ComposerState = {
  text: '',
  lastLocalDeleteAt: Number.NEGATIVE_INFINITY,
  lastTextSentAt: Number.NEGATIVE_INFINITY,
};

const NOTHING: ComposerAction = { kind: 'none' };

export function composerTextChange(
  state: ComposerState,
  newText: string,
  now: number,
): ComposerStep {
  if (isReturnKey(state.text, newText)) return composerSubmit(state, now);
  const text = newText.replace(/\n$/, '');
  const isDeletion = text.length < state.text.length;
  const lastLocalDeleteAt = isDeletion ? now : state.lastLocalDeleteAt;
  return { state: { ...state, text, lastLocalDeleteAt }, action: NOTHING };
}

/** Typed into a field of several lines, it adds a line break wherever the caret is. */
function isReturnKey(before: string, after: string): boolean {
  const withoutBreaks = (text: string) => text.replaceAll('\n', '');
  return after.length === before.length + 1 && withoutBreaks(after) === withoutBreaks(before);
}

export function composerSubmit(state: ComposerState, now: number): ComposerStep {
  const { text } = state;
  if (text) {
    return { state: { ...state, text: '', lastTextSentAt: now }, action: { kind: 'text', text } };
  }
  const isRepeated = now - state.lastTextSentAt < COMPOSER_EMPTY_SUBMIT_GUARD_MS;
  return { state, action: isRepeated ? NOTHING : { kind: 'enter' } };
}

export function composerBackspaceKey(state: ComposerState, now: number): ComposerStep {
  const isLocal = state.text || now - state.lastLocalDeleteAt < COMPOSER_BACKSPACE_HOLD_MS;
  return isLocal
    ? { state: { ...state, lastLocalDeleteAt: now }, action: NOTHING }
    : { state, action: { kind: 'backspace' } };
}

export function composerHidMessages(action: ComposerAction): HidInput[] {
  switch (action.kind) {
    case 'text':
      return typeText(action.text);
    case 'enter':
      return pressKey('Enter');
    case 'backspace':
      return pressKey('Backspace');
    case 'none':
      return [];
  }
}
