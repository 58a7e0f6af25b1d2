// While the app itself takes text, a physical keyboard types there and not on the remote machine.
import { useEffect, useSyncExternalStore } from 'react';
import { Store } from '#/common/Store';

const takers = new Store(0);

/** Called by everything that has a text field of its own, with whether it shows. */
export function useTakesText(active: boolean): void {
  useEffect(() => {
    if (!active) return;
    takers.set(takers.get() + 1);
    return () => takers.set(takers.get() - 1);
  }, [active]);
}

export function useAppTakesText(): boolean {
  return useSyncExternalStore(takers.subscribe, takers.get) > 0;
}
