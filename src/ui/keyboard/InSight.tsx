// What comes into sight when it appears in a scroll view, and again when it grows: a field that has just been
// opened, with the answer to what was typed in it.
import { type ReactNode, useContext, useRef } from 'react';
import { View, type ViewInstance } from 'react-native';
import { Sight } from './KeyboardSafeScrollView';

export function InSight({ children }: { children: ReactNode }) {
  const self = useRef<ViewInstance>(null);
  const bringIntoSight = useContext(Sight);
  return (
    <View ref={self} onLayout={() => self.current && bringIntoSight?.(self.current)}>
      {children}
    </View>
  );
}
