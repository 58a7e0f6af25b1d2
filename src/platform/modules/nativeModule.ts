// The one way to the app's own native modules: the module, or null where the build has none.
import { requireOptionalNativeModule } from 'expo';
import { DeviceEventEmitter } from 'react-native';
import type { AppDeviceEvents, AppModules } from './appModules';

export function nativeModule<Name extends keyof AppModules>(name: Name): AppModules[Name] | null {
  return requireOptionalNativeModule<AppModules[Name]>(name);
}

export function onDeviceEvent<Name extends keyof AppDeviceEvents>(
  name: Name,
  listener: (event: unknown) => void,
): () => void {
  const subscription = DeviceEventEmitter.addListener(name, listener);
  return () => subscription.remove();
}
