// The top of a host's page says who is in, so the page scrolls back there when that changes.
import { type RefObject, useEffect, useRef } from 'react';
import type { ScrollViewInstance } from 'react-native';

/** For the page's scroll view; `news` is anything that changes with what the user must see. */
export function useTopInSight(news: string): RefObject<ScrollViewInstance | null> {
  const page = useRef<ScrollViewInstance>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the news is the occasion
  useEffect(() => void page.current?.scrollTo({ y: 0 }), [news]);
  return page;
}
