// The app's own native modules as the browser has them: each does the thing where a browser can, and
// otherwise records the call. A stand-in told to be absent gives null.
import type { AppDeviceEvents, AppModules } from './appModules';
import { browserModules } from './browserModules';
import { offerPlay, standIn } from './standIns';

const listeners = new Map<string, Set<(event: never) => void>>();

offerPlay('deviceEvent', (name: string, event: unknown) => {
  for (const listener of listeners.get(name) ?? []) listener(event as never);
});

export function nativeModule<Name extends keyof AppModules>(name: Name): AppModules[Name] | null {
  return standIn(name).mood === 'absent' ? null : browserModules[name];
}

export function onDeviceEvent<Name extends keyof AppDeviceEvents>(
  name: Name,
  listener: (event: AppDeviceEvents[Name]) => void,
): () => void {
  const named = listeners.get(name) ?? new Set();
  listeners.set(name, named);
  named.add(listener);
  return () => void named.delete(listener);
}
