// Shows the kit's living sheet at the address /kit, and the app at every other.
import { lazy, type ReactNode, Suspense, useEffect, useState } from 'react';
import { launchLink } from '#/platform/links';

const ADDRESS = '/kit';

const KitSheet = lazy(async () => ({ default: (await import('./KitSheet')).KitSheet }));

export function KitDoor({ children }: { children: ReactNode }) {
  const [atKit, setAtKit] = useState<boolean | null>(null);
  useEffect(() => {
    void launchLink().then((link) => {
      const found = link !== null && new URL(link).pathname === ADDRESS;
      // The app takes every address off the address bar; this one must outlive a reload.
      if (found) window.history.replaceState(null, '', ADDRESS);
      setAtKit(found);
    });
  }, []);
  if (atKit === null) return null;
  if (!atKit) return children;
  return (
    <Suspense>
      <KitSheet />
    </Suspense>
  );
}
