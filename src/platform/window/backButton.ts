// The device's back button or gesture. The newest listener is asked first; one that gives true has
// dealt with it, and what none deals with sends the app to the background (plugins/withLastingWindow.ts).
import { BackHandler } from 'react-native';

export function onBackButton(listener: () => boolean): () => void {
  // React Native keeps a function only once: the first of two owners to go would take it from both.
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => listener());
  return () => subscription.remove();
}
