// Fills the screen at the root of the app. Android lays everything inside out in its own direction.
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { noteTap, SecondTapShield } from './SecondTapShield';

export function LayoutRoot({ children }: { children: ReactNode }) {
  return (
    <View
      style={{ flex: 1 }}
      onTouchEndCapture={({ nativeEvent }) => noteTap(nativeEvent.pageX, nativeEvent.pageY)}
    >
      {children}
      <SecondTapShield />
    </View>
  );
}
