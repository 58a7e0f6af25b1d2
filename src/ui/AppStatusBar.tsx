// The device's bars over the app: light signs on the dark look, dark ones on the light. By themselves they
// follow the phone's look, and the one with its buttons would lie under a dark app as a white strip.
import { NavigationBar } from 'expo-navigation-bar';
import { StatusBar } from 'expo-status-bar';

export function AppStatusBar({ onDark }: { onDark: boolean }) {
  const style = onDark ? 'light' : 'dark';
  return (
    <>
      <StatusBar style={style} />
      <NavigationBar style={style} />
    </>
  );
}
