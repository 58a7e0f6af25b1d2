// The kit's living sheet has an address in the browser only; here the app always shows.
import type { ReactNode } from 'react';

export function KitDoor({ children }: { children: ReactNode }) {
  return children;
}
