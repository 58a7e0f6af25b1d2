// The room that a screen leaves for the device's status bar. Below a banner it needs none: the banner
// has left it already.
import { createContext, useContext } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Store } from '#/common/Store';

export const BelowBanner = createContext(false);

/** How far from the window's top the banners end; 0 without any. Nothing that floats may hide them. */
export const bannersEnd = new Store(0);

export function useTopInset(): number {
  const { top } = useSafeAreaInsets();
  return useContext(BelowBanner) ? 0 : top;
}
