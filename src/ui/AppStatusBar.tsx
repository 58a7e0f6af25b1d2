// The device's bars over the app: light signs on the dark look, dark ones on the light. By themselves they
// follow the phone's look, and the one with its buttons would lie under a dark app as a white strip.
import { requireOptionalNativeModule } from 'expo';
import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { onAppActiveChange } from '#/platform/device/appState';

type Style = 'light' | 'dark';

/** The library's own JavaScript says each style once, and never again to a window that was made anew. */
const buttons = requireOptionalNativeModule<{ setStyle(style: Style): Promise<void> }>(
  'ExpoNavigationBar',
);

export function AppStatusBar({ onDark }: { onDark: boolean }) {
  const style = onDark ? 'light' : 'dark';
  useEffect(() => {
    const apply = () => void buttons?.setStyle(style).catch(() => undefined);
    apply();
    // React Native gives an open sheet the phone's look again whenever the app comes back.
    return onAppActiveChange(apply);
  }, [style]);
  return <StatusBar style={style} />;
}
