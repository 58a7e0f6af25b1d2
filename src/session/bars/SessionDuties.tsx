// Holds what the bars' buttons start and the banners tell. The session screen puts it round everything
// that lies over the picture, inside its own contexts.
import type { ReactNode } from 'react';
import { type HostFacts, HostFactsContext } from './HostFacts';

export function SessionDuties({ facts, children }: { facts: HostFacts; children: ReactNode }) {
  return <HostFactsContext value={facts}>{children}</HostFactsContext>;
}
