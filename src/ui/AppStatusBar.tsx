// The device's status bar over the app: light signs on the dark look, dark ones on the light.
import { StatusBar } from 'expo-status-bar';

export function AppStatusBar({ onDark }: { onDark: boolean }) {
  return <StatusBar style={onDark ? 'light' : 'dark'} />;
}
