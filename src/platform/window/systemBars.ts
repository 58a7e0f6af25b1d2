// The phone's status and navigation bars, which a full-screen picture does without.
import { requireOptionalNativeModule } from 'expo';
import { NavigationBar } from 'expo-navigation-bar';
import { StatusBar } from 'react-native';

type BarSigns = 'light' | 'dark';

/** The library's own JavaScript says each style once, and never again to a window that was made anew. */
const buttons = requireOptionalNativeModule<{ setStyle(signs: BarSigns): Promise<void> }>(
  'ExpoNavigationBar',
);

/** Hides both bars; a swipe from the screen's edge shows them for a moment. */
export function enterImmersive(): void {
  StatusBar.setHidden(true, 'fade');
  NavigationBar.setHidden(true);
}

export function exitImmersive(): void {
  StatusBar.setHidden(false, 'fade');
  NavigationBar.setHidden(false);
}

/** Light signs stand on a dark bar. */
export function styleButtons(signs: BarSigns): void {
  void buttons?.setStyle(signs).catch(() => undefined);
}
