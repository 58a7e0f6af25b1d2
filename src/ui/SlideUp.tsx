// Its content rises from the bottom edge when it appears.
import { type ReactNode, useEffect, useState } from 'react';
import {
  Animated,
  Easing,
  type StyleProp,
  useWindowDimensions,
  type ViewStyle,
} from 'react-native';

export function SlideUp({ children, style }: { children: ReactNode; style: StyleProp<ViewStyle> }) {
  const { height } = useWindowDimensions();
  const [below] = useState(() => new Animated.Value(1));
  useEffect(() => {
    const rise = Animated.timing(below, {
      toValue: 0,
      duration: 240,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: true,
    });
    rise.start();
    return () => rise.stop();
  }, [below]);
  const translateY = below.interpolate({ inputRange: [0, 1], outputRange: [0, height / 2] });
  return <Animated.View style={[style, { transform: [{ translateY }] }]}>{children}</Animated.View>;
}
