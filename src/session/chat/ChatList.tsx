// The messages, oldest first. Whatever makes the list longer or lower, its end stays in sight.
import { useRef } from 'react';
import { ScrollView, type ScrollViewInstance, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { font, space } from '#/ui/theme';
import { sessionColors } from '../ground/sessionTheme';
import { ChatBubble } from './ChatBubble';
import type { ChatEntry } from './useChat';

export function ChatList({ entries }: { entries: readonly ChatEntry[] }) {
  const t = useTexts();
  const list = useRef<ScrollViewInstance>(null);
  const wasShown = useRef(false);

  const showEnd = (animated: boolean) => list.current?.scrollToEnd({ animated });
  if (entries.length === 0) {
    return (
      <View style={styles.empty}>
        <Icon name="chatbubble-ellipses-outline" size={36} color={sessionColors.faint} />
        <Text style={styles.emptyText}>{t('chat.empty')}</Text>
      </View>
    );
  }
  return (
    <ScrollView
      ref={list}
      role="log"
      style={styles.list}
      contentContainerStyle={styles.content}
      keyboardShouldPersistTaps="handled"
      onContentSizeChange={() => {
        showEnd(wasShown.current);
        wasShown.current = true;
      }}
      onLayout={() => showEnd(false)}
    >
      {entries.map((entry) => (
        <ChatBubble key={entry.id} {...entry} />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  // Few messages lie above the line in which one writes, not at the top.
  content: { flexGrow: 1, justifyContent: 'flex-end', gap: space.sm, padding: space.md },
  empty: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.md,
    padding: space.xl,
  },
  emptyText: {
    maxWidth: 300,
    color: sessionColors.subtext,
    fontSize: font.body,
    lineHeight: 22,
    textAlign: 'center',
  },
});
