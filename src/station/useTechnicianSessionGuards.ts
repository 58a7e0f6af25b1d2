// Ends a technician session that is left in the background.
import { useEffect } from 'react';
import { onAppActiveChange } from '#/platform/device/appState';
import { createBackgroundGuard } from './technicianSession';

export function useTechnicianSessionGuards(active: boolean): void {
  useEffect(() => {
    if (!active) return;
    const guard = createBackgroundGuard();
    const stop = onAppActiveChange((inFront) => guard.onAppStateChange(inFront));
    return () => {
      stop();
      guard.dispose();
    };
  }, [active]);
}
