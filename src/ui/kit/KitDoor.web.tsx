// Shows the kit's living sheet at the address /kit, and the app at every other.
import { lazy, type ReactNode, Suspense, useEffect } from 'react';

const ADDRESS = '/kit';

const [opening] = performance.getEntriesByType('navigation');
const AT_KIT = opening !== undefined && new URL(opening.name).pathname === ADDRESS;

const KitSheet = lazy(async () => ({ default: (await import('./KitSheet')).KitSheet }));

export function KitDoor({ children }: { children: ReactNode }) {
  useEffect(() => {
    // The app takes every address off the address bar; this one must outlive a reload.
    if (AT_KIT) window.history.replaceState(null, '', ADDRESS);
  }, []);
  if (!AT_KIT) return children;
  return (
    <Suspense>
      <KitSheet />
    </Suspense>
  );
}
