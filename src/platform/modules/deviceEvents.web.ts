// The events that a phone's native part would send, here sent by stand-ins or by whoever plays the
// device.
import type { AppDeviceEvents } from './appModules';
import { offerPlay } from './standIns';

type Listener = (event: unknown) => void;

const listeners: { [Name in keyof AppDeviceEvents]: Set<Listener> } = {
  reply: new Set(),
  ZqrAudioPacket: new Set(),
  ZqrHostHeartbeat: new Set(),
  ZQRHardwareKey: new Set(),
  ZQRHardwareMouse: new Set(),
  ZQRHardwareInputDevices: new Set(),
};

export function onDeviceEvent(name: keyof AppDeviceEvents, listener: Listener): () => void {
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
