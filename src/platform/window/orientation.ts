// Which way the app's screen may turn. Nothing here fails: a phone that refuses turns as it likes.
import { lockAsync, OrientationLock, unlockAsync } from 'expo-screen-orientation';

export function lockLandscape(): void {
  lockAsync(OrientationLock.LANDSCAPE).catch(() => undefined);
}

export function unlockOrientation(): void {
  unlockAsync().catch(() => undefined);
}
