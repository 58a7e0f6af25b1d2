// The host's chat inside the app: the banner of a message that has come, and the sheet in which the
// user reads the conversation and answers.
import { useRef, useState } from 'react';
import { ScrollView, type ScrollViewInstance, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { BottomSheet } from '#/ui/BottomSheet';
import { Composer } from '#/ui/Composer';
import { font, radius, space, useColors } from '#/ui/theme';
import type { ChatLine, MobileHostState } from '../controller/hostState';
import { Words } from '../parts/Words';
import { ChatBanner } from './ChatBanner';

const MAX_LENGTH = 2000;

export function ChatOverlays({ host }: { host: MobileHostState }) {
  const t = useTexts();
  const [draft, setDraft] = useState('');
  const { chatBanner, viewerCount } = host;
  const canSend = viewerCount > 0 && draft.trim() !== '';
  const send = () => {
    host.sendChat(draft);
    setDraft('');
  };
  return (
    <>
      {chatBanner && (
        <ChatBanner key={chatBanner.seq} banner={chatBanner} onDismiss={host.dismissChatBanner} />
      )}
      <BottomSheet
        visible={host.isChatOpen}
        icon="chatbubble-ellipses-outline"
        title={t('chat.title')}
        subtitle={viewerCount === 0 ? t('guest.waiting') : undefined}
        closeLabel={t('common.close')}
        onClose={host.closeChat}
      >
        <Conversation lines={host.chatLines} />
        <Composer
          placeholder={t('chat.placeholder')}
          sendLabel={t('chat.send')}
          maxLength={MAX_LENGTH}
          text={draft}
          onChange={setDraft}
          editable
          running={false}
          canSend={canSend}
          onSend={send}
        />
      </BottomSheet>
    </>
  );
}

function Conversation({ lines }: { lines: readonly ChatLine[] }) {
  const t = useTexts();
  const colors = useColors();
  const list = useRef<ScrollViewInstance>(null);
  const showEnd = () => list.current?.scrollToEnd({ animated: false });
  return (
    <ScrollView
      ref={list}
      role="log"
      style={styles.list}
      contentContainerStyle={styles.lines}
      keyboardShouldPersistTaps="handled"
      onContentSizeChange={showEnd}
      onLayout={showEnd}
    >
      {lines.length === 0 && <Words centered>{t('chat.empty')}</Words>}
      {lines.map(({ id, sender, text }) => (
        <View
          key={id}
          style={[
            styles.bubble,
            sender === null
              ? { alignSelf: 'flex-end', backgroundColor: colors.accentPressed }
              : { alignSelf: 'flex-start', backgroundColor: colors.accentSoft },
          ]}
        >
          {sender !== null && <Words kind="note">{sender}</Words>}
          <Text
            selectable
            style={[styles.text, { color: sender === null ? colors.onAccent : colors.text }]}
          >
            {text}
          </Text>
        </View>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1 },
  lines: { gap: space.sm, padding: space.lg },
  bubble: {
    maxWidth: '85%',
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: radius.lg,
  },
  text: { fontSize: font.body, lineHeight: 21 },
});
