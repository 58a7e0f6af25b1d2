// Work that Android may start without a screen; the app's native part decides when.
import { AppRegistry } from 'react-native';

export function registerBackgroundTask(name: string, task: () => Promise<void>): void {
  AppRegistry.registerHeadlessTask(name, () => task);
}
