// The room that a screen leaves for the device's status bar. Below a banner it needs none: the banner
// has left it already.
import { createContext, useContext } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

export const BelowBanner = createContext(false);

export function useTopInset(): number {
  const { top } = useSafeAreaInsets();
  return useContext(BelowBanner) ? 0 : top;
}
