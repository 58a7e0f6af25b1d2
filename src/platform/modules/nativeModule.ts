// The one way to the app's own native modules: the module, or null where the build has none.
import { requireOptionalNativeModule } from 'expo';
import { DeviceEventEmitter, NativeModules } from 'react-native';
import type { AppDeviceEvents, AppModules } from './appModules';
import { attempt } from './attempt';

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

type Sender = { addListener?(event: string): void; removeListeners?(count: number): void };

/** Hears an event of one module. It may send nothing until it is told that somebody listens. */
export function onModuleEvent(
  module: keyof AppModules,
  name: keyof AppDeviceEvents,
  listener: (event: unknown) => void,
): () => void {
  const sender: Sender | null | undefined = NativeModules[module];
  const stop = onDeviceEvent(name, listener);
  void attempt(() => sender?.addListener?.(name));
  return () => {
    void attempt(() => sender?.removeListeners?.(1));
    stop();
  };
}
