// What the native halves of the tests have in common: the way up to JavaScript, and a thread of their
// own on which an uncaught error ends the app.
import { DeviceEventEmitter, NativeModules } from 'react-native';

/** What a phone would have crashed on, or logged as an error. A test that leaves anything here fails. */
export const crashes: unknown[] = [];

export function offerModule(name: string, module: object): void {
  Object.defineProperty(NativeModules, name, { configurable: true, value: module });
}

/** One of the app's own: JavaScript gets an empty object, whose prototype has the methods. */
export function offerPlainModule(name: string, methods: object): void {
  offerModule(name, Object.create(methods));
}

export function offerExpoModule(name: string, module: object): void {
  const { modules, NativeModule } = globalThis.expo;
  modules[name] = Object.assign(new NativeModule(), module);
}

export function sendEvent(name: string, event: object): void {
  DeviceEventEmitter.emit(name, event);
}

/** Runs after the call that asked for it has returned, in the order of the calls. */
export function onNativeThread(work: () => void): void {
  Promise.resolve()
    .then(work)
    .catch((error: unknown) => crashes.push(error));
}

let lastTag = 0;

export function newTag(of: string): string {
  lastTag += 1;
  return `${of}-${lastTag}`;
}
