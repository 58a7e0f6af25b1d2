// On a phone's own keyboard, Enter begins a new line of a message, and a button sends it. On an attached
// one it sends, as at a desk; with Shift it begins a new line there.
import type { TextInputProps } from 'react-native';

export function enterSends(send: () => void, hasKeyboard: boolean): TextInputProps {
  return hasKeyboard ? { submitBehavior: 'submit', onSubmitEditing: send } : {};
}
