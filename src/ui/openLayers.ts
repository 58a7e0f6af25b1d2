// How many layers lie over the whole app right now. Whatever is typed meanwhile is meant for them.
import { useLayoutEffect } from 'react';
import { Store } from '#/common/Store';

export const openLayers = new Store(0);

/** For each such layer. */
export function useOpenLayer(visible: boolean): void {
  useLayoutEffect(() => {
    if (!visible) return;
    openLayers.set(openLayers.get() + 1);
    return () => openLayers.set(openLayers.get() - 1);
  }, [visible]);
}
