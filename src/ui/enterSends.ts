// On a phone's keyboard, Enter begins a new line of a message; a button sends it.
import type { TextInputProps } from 'react-native';

export function enterSends(_send: () => void): TextInputProps {
  return {};
}
