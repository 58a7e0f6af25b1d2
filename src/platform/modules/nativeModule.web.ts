// The app's own native modules as the browser has them: each does the thing where a browser can, and
// otherwise records the call. A stand-in told to be absent gives null.
import type { AppModules } from './appModules';
import { browserModules } from './browserModules';
import { standIn } from './standIns';

export { onDeviceEvent } from './deviceEvents';

export function nativeModule<Name extends keyof AppModules>(name: Name): AppModules[Name] | null {
  return standIn(name).mood === 'absent' ? null : browserModules[name];
}
