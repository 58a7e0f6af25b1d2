// The events that a phone's native part would send, here sent by stand-ins or by whoever plays the
// device.
import type { AppDeviceEvents } from './appModules';
import { offerPlay } from './standIns';

type Listeners = { [Name in keyof AppDeviceEvents]: Set<(event: AppDeviceEvents[Name]) => void> };

const listeners: Listeners = {
  ZqrHostHeartbeat: new Set(),
  ZQRHardwareKey: new Set(),
  ZQRHardwareMouse: new Set(),
  ZQRHardwareInputDevices: new Set(),
};

export function onDeviceEvent<Name extends keyof AppDeviceEvents>(
  name: Name,
  listener: (event: AppDeviceEvents[Name]) => void,
): () => void {
  listeners[name].add(listener);
  return () => void listeners[name].delete(listener);
}

export function sendDeviceEvent<Name extends keyof AppDeviceEvents>(
  name: Name,
  event: AppDeviceEvents[Name],
): void {
  for (const listener of listeners[name]) listener(event);
}

offerPlay('deviceEvent', sendDeviceEvent);
