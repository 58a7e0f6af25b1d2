// At a desk, Enter sends a message and Shift+Enter begins a new line. A touch screen's own keyboard has
// no Shift to hold, so Enter stays a new line there.
import type { TextInputProps } from 'react-native';

export function enterSends(send: () => void): TextInputProps {
  return {
    onKeyPress: (event) => {
      const key = event.nativeEvent;
      if (!(key instanceof KeyboardEvent) || key.key !== 'Enter') return;
      if (key.shiftKey || key.isComposing || !matchMedia('(pointer: fine)').matches) return;
      event.preventDefault();
      send();
    },
  };
}
