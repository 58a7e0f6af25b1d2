// An area that hears of every finger on it.
import { useEffect, useRef } from 'react';
import { View, type ViewProps } from 'react-native';
import { watchFingers } from './browserFingers';
import type { TouchAreaProps } from './finger';

export function TouchArea({
  onFingers,
  onTouchLost,
  children,
  ...props
}: ViewProps & TouchAreaProps) {
  const area = useRef<HTMLDivElement>(null);
  useEffect(
    () => (area.current ? watchFingers(area.current, { onFingers, onTouchLost }) : undefined),
    [onFingers, onTouchLost],
  );
  return (
    <View {...props}>
      {/* Without this style the browser would scroll and zoom the page itself. */}
      <div
        ref={area}
        style={{ position: 'absolute', inset: 0, touchAction: 'none', userSelect: 'none' }}
      >
        {children}
      </div>
    </View>
  );
}
