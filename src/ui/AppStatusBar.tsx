// The device's bars over the app: light signs on the dark look, dark ones on the light. By themselves they
// follow the phone's look, and the one with its buttons would lie under a dark app as a white strip.
import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { onAppActiveChange } from '#/platform/device/appState';
import { styleButtons } from '#/platform/window/systemBars';

export function AppStatusBar({ onDark }: { onDark: boolean }) {
  const signs = onDark ? 'light' : 'dark';
  useEffect(() => {
    styleButtons(signs);
    // React Native gives an open sheet the phone's look again whenever the app comes back.
    return onAppActiveChange(() => styleButtons(signs));
  }, [signs]);
  return <StatusBar style={signs} />;
}
