// Its content rises from the bottom edge when it appears; the page's own style moves it.
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';

const RISE = { dataSet: { enter: 'rise' } };

export function SlideUp({ children, style }: { children: ReactNode; style: StyleProp<ViewStyle> }) {
  return (
    <View {...RISE} style={style}>
      {children}
    </View>
  );
}
