// At a desk, Enter sends a message and Shift+Enter begins a new line. A touch screen's own keyboard has
// no Shift to hold, so Enter stays a new line there, unless a keyboard is attached.
import type { TextInputProps } from 'react-native';

export function enterSends(send: () => void, hasKeyboard: boolean): TextInputProps {
  return {
    onKeyPress: (event) => {
      const key = event.nativeEvent;
      if (!(key instanceof KeyboardEvent) || key.key !== 'Enter') return;
      if (key.shiftKey || key.isComposing) return;
      if (!hasKeyboard && !matchMedia('(pointer: fine)').matches) return;
      event.preventDefault();
      send();
    },
  };
}
