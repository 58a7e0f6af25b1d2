// Where the header stands: above the list, or in it, to scroll with the machines where fewer than two
// of them would fit.
import { useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { useTopInset } from '#/ui/topInset';
import { leastRowHeight } from '../list/rowShape';
import type { ScreenLayout } from '../screenLayout';

/** `free`: what a soft keyboard leaves of the screen. */
type Heights = { screen: number; free: number; header: number; panel: number };

/** Side by side, the ways to connect take nothing of the list's height. */
type Layout = Pick<ScreenLayout, 'sideBySide' | 'tight'>;

export function useHeaderPlace({ sideBySide, tight }: Layout, typing: boolean) {
  const { fontScale } = useWindowDimensions();
  const topInset = useTopInset();
  const [heights, setHeights] = useState<Heights>({
    screen: 0,
    free: 0,
    header: 0,
    panel: 0,
  });
  const [inList, setInList] = useState(false);

  const measure = (part: keyof Heights, height: number) =>
    setHeights((now) => (now[part] === height ? now : { ...now, [part]: height }));

  const { screen, free, header, panel } = heights;
  const room = 2 * leastRowHeight(fontScale, tight);
  // In the list it leaves the room for the status bar to what lies around it.
  const taken = header + (inList ? topInset : 0) + (sideBySide ? 0 : panel);
  // Above a keyboard it gives way to the field, and comes back once that has closed.
  const fits = typing ? !inList && free - header >= room : screen - taken >= room;
  if (screen > 0 && header > 0 && inList === fits) setInList(!fits);

  return { inList, screenHeight: screen, measure };
}
