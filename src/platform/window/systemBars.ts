// The phone's status and navigation bars, which a full-screen picture does without.
import { NavigationBar } from 'expo-navigation-bar';
import { StatusBar } from 'react-native';

/** Hides both bars; a swipe from the screen's edge shows them for a moment. */
export function enterImmersive(): void {
  StatusBar.setHidden(true, 'fade');
  NavigationBar.setHidden(true);
}

export function exitImmersive(): void {
  StatusBar.setHidden(false, 'fade');
  NavigationBar.setHidden(false);
}
