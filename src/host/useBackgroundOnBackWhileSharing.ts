// Whoever shares a phone mostly goes on to the app that needs help: from any screen, the back button
// sends this one to the background.
import { useEffect } from 'react';
import { onBackButton } from '#/platform/window/backButton';
import { moduleNatif } from '#/platform/window/ZqrAppTask';

/** Gives whether the app went; if not, the press is for whoever would have had it. */
function handleHostBackPress(): boolean {
  try {
    return moduleNatif?.moveTaskToBack() === true;
  } catch {
    return false;
  }
}

export function useBackgroundOnBackWhileSharing(sharing: boolean): void {
  useEffect(() => (sharing ? onBackButton(handleHostBackPress) : undefined), [sharing]);
}
