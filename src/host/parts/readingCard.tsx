// A card that must be read before it is answered: wide on a phone on its side, and its texts fade out at
// the lower edge while more of them follow.
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions } from 'react-native';
import { space } from '#/ui/theme';

const FADE_LENGTH = 32;
/**
 * Sizes may come as fractions, so an end missed by up to this much still counts as reached.
 */
const SLACK = 2;

type ScrollMetrics = { viewport: number; content: number; offset: number };

/**
 * With a viewport of 400 and a content of 600, the fade stays until the offset reaches 198, as 598
 * < 598 is false. An offset below 0, from pulling past the top, counts as 0. Before the first
 * layout the viewport is 0 and nothing fades.
 */
function fadeLengthFor({ viewport, content, offset }: ScrollMetrics, full: number): number {
  return viewport > 0 && Math.max(0, offset) + viewport < content - SLACK ? full : 0;
}

/**
 * Follows the window as it turns; a square one counts as upright.
 */
export function useCardShape() {
  const { width, height } = useWindowDimensions();
  const isWide = width > height;
  return { isWide, shape: isWide ? styles.wide : styles.upright };
}

export function ReadingText({ children }: { children: ReactNode }) {
  const [viewport, setViewport] = useState(0);
  const [content, setContent] = useState(0);
  const [offset, setOffset] = useState(0);
  return (
    <ScrollView
      persistentScrollbar
      fadingEdgeLength={fadeLengthFor({ viewport, content, offset }, FADE_LENGTH)}
      scrollEventThrottle={16}
      onLayout={({ nativeEvent }) => setViewport(nativeEvent.layout.height)}
      onContentSizeChange={(_width, height) => setContent(height)}
      onScroll={({ nativeEvent }) => setOffset(nativeEvent.contentOffset.y)}
      style={styles.scroll}
      contentContainerStyle={styles.text}
    >
      {children}
    </ScrollView>
  );
}

/**
 * `scroll` doesn't grow, so short texts keep the card small, but it shrinks and scrolls once the
 * card meets its `maxHeight`.
 */
const styles = StyleSheet.create({
  upright: { maxWidth: 420, maxHeight: '85%' },
  wide: { maxWidth: 680, maxHeight: '92%' },
  scroll: { flexGrow: 0, flexShrink: 1 },
  text: { gap: space.md, paddingEnd: space.sm },
});
