// What notches and system bars take at the sides. A phone tells of left and right, but under a
// right-to-left layout it exchanges them in every style.
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isLayoutRtl } from '#/platform/window/layoutDirection';

export function useSideInsets(): { start: number; end: number } {
  const { left, right } = useSafeAreaInsets();
  return isLayoutRtl() ? { start: right, end: left } : { start: left, end: right };
}
