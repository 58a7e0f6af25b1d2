// The soft keyboard: where it lies while it shows, and the field that it types into.
import { type HostInstance, Keyboard, TextInput } from 'react-native';

export type SoftKeyboard = { screenY: number; height: number };
export type Measurable = Pick<HostInstance, 'measureInWindow'>;

/** Calls `change` with the keyboard whenever it shows or moves, and with null when it hides. */
export function onSoftKeyboard(change: (keyboard: SoftKeyboard | null) => void): () => void {
  const shown = Keyboard.addListener('keyboardDidShow', ({ endCoordinates }) =>
    change(endCoordinates),
  );
  const hidden = Keyboard.addListener('keyboardDidHide', () => change(null));
  return () => {
    shown.remove();
    hidden.remove();
  };
}

export function focusedField(): Measurable | null {
  return TextInput.State.currentlyFocusedInput() ?? null;
}
