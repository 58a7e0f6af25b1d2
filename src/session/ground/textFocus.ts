// While the app itself takes keys, a physical keyboard types there and not on the remote machine.
import { useEffect, useSyncExternalStore } from 'react';
import { Store } from '#/common/Store';
import { openLayers } from '#/ui/openLayers';

const takers = new Store(0);

/** Called by everything that has a text field of its own, with whether it shows. */
export function useTakesText(active: boolean): void {
  useEffect(() => {
    if (!active) return;
    takers.set(takers.get() + 1);
    return () => takers.set(takers.get() - 1);
  }, [active]);
}

export function useAppTakesKeys(): boolean {
  const takesText = useSyncExternalStore(takers.subscribe, takers.get) > 0;
  // A question waits for Enter or Escape, also one that is none of the session's.
  const isCovered = useSyncExternalStore(openLayers.subscribe, openLayers.get) > 0;
  return takesText || isCovered;
}
