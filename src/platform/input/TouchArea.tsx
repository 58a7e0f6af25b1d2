// An area that hears of every finger on it. What lies inside must fill it: a phone tells a finger's
// place from the innermost view under it.
import { type GestureResponderEvent, View, type ViewProps } from 'react-native';
import type { TouchAreaProps } from './finger';

export function TouchArea({ onFingers, onTouchLost, ...props }: ViewProps & TouchAreaProps) {
  const tell = ({ nativeEvent: { touches, timestamp } }: GestureResponderEvent) =>
    onFingers(
      touches.map(({ identifier, locationX, locationY }) => ({
        id: Number(identifier),
        x: locationX,
        y: locationY,
      })),
      timestamp,
    );
  return (
    <View
      {...props}
      onStartShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderStart={tell}
      onResponderMove={tell}
      onResponderEnd={tell}
      onResponderTerminate={onTouchLost}
    />
  );
}
