// An area that hears of every finger on it. A touch must begin on the area itself, or on a view that
// fills it.
import { useRef } from 'react';
import { type GestureResponderEvent, View, type ViewProps } from 'react-native';
import type { TouchAreaProps } from './finger';

export function TouchArea({ onFingers, onTouchLost, ...props }: ViewProps & TouchAreaProps) {
  // Android measures a finger from whichever view lies under it just then, also in the middle of a
  // move. Only the first touch tells where the area's own corner is.
  const corner = useRef({ x: 0, y: 0 });
  const begin = ({
    nativeEvent: { pageX, pageY, locationX, locationY },
  }: GestureResponderEvent) => {
    corner.current = { x: pageX - locationX, y: pageY - locationY };
  };
  const tell = ({ nativeEvent: { touches, timestamp } }: GestureResponderEvent) =>
    onFingers(
      touches.map(({ identifier, pageX, pageY }) => ({
        id: Number(identifier),
        x: pageX - corner.current.x,
        y: pageY - corner.current.y,
      })),
      timestamp,
    );
  return (
    <View
      {...props}
      onStartShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={begin}
      onResponderStart={tell}
      onResponderMove={tell}
      onResponderEnd={tell}
      onResponderTerminate={onTouchLost}
    />
  );
}
