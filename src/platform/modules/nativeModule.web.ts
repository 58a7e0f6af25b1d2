// The app's own native modules as the browser has them: each does the thing where a browser can, and
// otherwise records the call. A stand-in told to be absent gives null.
import type { AppDeviceEvents, AppModules } from './appModules';
import { browserModules } from './browserModules';
import { onDeviceEvent } from './deviceEvents';
import { standIn } from './standIns';

export { onDeviceEvent };

export function nativeModule<Name extends keyof AppModules>(name: Name): AppModules[Name] | null {
  return standIn(name).mood === 'absent' ? null : browserModules[name];
}

export function onModuleEvent(
  _module: keyof AppModules,
  name: keyof AppDeviceEvents,
  listener: (event: unknown) => void,
): () => void {
  return onDeviceEvent(name, listener);
}
