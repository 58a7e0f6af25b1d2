// Ends a technician session that is left in the background.
import { useEffect } from 'react';
import { isAppActive, onAppActiveChange } from '#/platform/device/appState';
import { createBackgroundGuard, endTechnicianSession } from './technicianSession';

export function useTechnicianSessionGuards(active: boolean): void {
  useEffect(() => {
    if (!active) return;
    const guard = createBackgroundGuard();
    // The service may have let the technician in after they had left the app.
    if (!isAppActive()) guard.onAppStateChange(false);
    const stop = onAppActiveChange((inFront) => guard.onAppStateChange(inFront));
    return () => {
      stop();
      guard.dispose();
      // Android ends a window in the background and lets the app live: nobody would count the time.
      if (!isAppActive()) endTechnicianSession('background');
    };
  }, [active]);
}
