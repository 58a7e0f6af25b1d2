// The messages, oldest first. Whatever makes the list longer or lower, its end stays in sight. Only the
// latest are drawn, so that a line costs the same in a chat of any length; earlier ones come as one
// scrolls up to them.
import { useEffect, useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  ScrollView,
  type ScrollViewInstance,
  StyleSheet,
} from 'react-native';
import { newestTexts } from '#/common/newestTexts';
import { useTexts } from '#/i18n/i18n';
import { Bubble } from '#/ui/Bubble';
import { Placeholder } from '#/ui/Placeholder';
import { space } from '#/ui/theme';
import type { ChatEntry } from './useChat';

const PAGE = 40;
/** This near to the top, in points, the next page is drawn. */
const AHEAD = 300;

export function ChatList({ entries }: { entries: readonly ChatEntry[] }) {
  const t = useTexts();
  const list = useRef<ScrollViewInstance>(null);
  const wasShown = useRef(false);
  const scrolled = useRef(0);
  /** How far from the end the reader was when earlier lines were asked for. */
  const reading = useRef<number | null>(null);
  const count = entries.length;
  // A new line leads back to the end, and the earlier pages go.
  const [asked, setAsked] = useState({ count, pages: 1 });
  const pages = asked.count === count ? asked.pages : 1;

  const showEnd = (animated: boolean) => list.current?.scrollToEnd({ animated });
  // A line that takes the place of one as high leaves the size as it is.
  useEffect(() => {
    if (count > PAGE) list.current?.scrollToEnd({ animated: false });
  }, [count]);

  const onScroll = ({ contentOffset: { y }, contentSize }: NativeScrollEvent) => {
    const nearsTop = y < scrolled.current && y < AHEAD;
    scrolled.current = y;
    if (!nearsTop || reading.current !== null || pages * PAGE >= count) return;
    reading.current = contentSize.height - y;
    setAsked({ count, pages: pages + 1 });
  };
  const onResize = (height: number) => {
    if (reading.current === null) showEnd(wasShown.current);
    else list.current?.scrollTo({ y: height - reading.current, animated: false });
    reading.current = null;
    wasShown.current = true;
  };

  if (count === 0) return <Placeholder icon="chatbubble-ellipses-outline" text={t('chat.empty')} />;
  return (
    <ScrollView
      ref={list}
      role="log"
      testID="chat lines"
      style={styles.list}
      contentContainerStyle={styles.content}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => onScroll(nativeEvent)}
      onContentSizeChange={(_width, height) => onResize(height)}
      onLayout={() => showEnd(false)}
    >
      {newestTexts(entries.slice(-pages * PAGE)).map(({ id, from, text, ts }) => (
        <Bubble
          key={id}
          text={text}
          isMine={from === 'me'}
          isLatest={id === entries.at(-1)?.id}
          note={formatClock(ts)}
        />
      ))}
    </ScrollView>
  );
}

function formatClock(ts: number): string {
  const time = new Date(ts);
  const parts = [time.getHours(), time.getMinutes()];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  // Few messages lie above the line in which one writes, not at the top.
  content: { flexGrow: 1, justifyContent: 'flex-end', gap: space.sm, padding: space.md },
});
