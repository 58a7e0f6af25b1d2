// The area over which the page's own mouse counts as one attached to the phone.
import { useEffect, useRef } from 'react';
import { View, type ViewProps } from 'react-native';
import { sendDeviceEvent } from '../modules/deviceEvents';
import { watchMouse } from './browserMouse';

export function HardwareMouseOverlay(props: ViewProps) {
  const area = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!area.current) return;
    return watchMouse(area.current, (event) => sendDeviceEvent('ZQRHardwareMouse', event));
  }, []);
  return (
    <View {...props}>
      <div ref={area} style={{ position: 'absolute', inset: 0, userSelect: 'none' }} />
    </View>
  );
}
