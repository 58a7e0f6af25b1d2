// Fills the screen at the root of the app. Everything inside keeps the direction in which the app started:
// Android itself would turn half of it as soon as another one is asked for.
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { isLayoutRtl } from '#/platform/window/layoutDirection';
import { noteTap, SecondTapShield } from './SecondTapShield';

export function LayoutRoot({ children }: { children: ReactNode }) {
  return (
    <View
      style={{ flex: 1, direction: isLayoutRtl() ? 'rtl' : 'ltr' }}
      onTouchEndCapture={({ nativeEvent }) => noteTap(nativeEvent.pageX, nativeEvent.pageY)}
    >
      {children}
      <SecondTapShield />
    </View>
  );
}
