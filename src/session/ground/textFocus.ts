// While the app itself takes keys, a physical keyboard types there and not on the remote machine.
import { useEffect, useSyncExternalStore } from 'react';
import { Store } from '#/common/Store';
import { openLayers } from '#/ui/openLayers';

const takesText = new Store(false);

/** For the one text field that lies beside the picture, and not in a layer over it. */
export function useTakesText(active: boolean): void {
  useEffect(() => {
    if (!active) return;
    takesText.set(true);
    return () => takesText.set(false);
  }, [active]);
}

export function useAppTakesKeys(): boolean {
  const isWriting = useSyncExternalStore(takesText.subscribe, takesText.get);
  // A question waits for Enter or Escape, also one that is none of the session's.
  const isCovered = useSyncExternalStore(openLayers.subscribe, openLayers.get) > 0;
  return isWriting || isCovered;
}
