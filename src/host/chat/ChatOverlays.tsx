// The host's chat inside the app: the banner of a message that has come, and the sheet in which the
// user reads the conversation and answers.
import { useRef } from 'react';
import { ScrollView, type ScrollViewInstance, StyleSheet } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { BottomSheet } from '#/ui/BottomSheet';
import { Bubble } from '#/ui/Bubble';
import { Composer } from '#/ui/Composer';
import { FaultBarrier } from '#/ui/FaultBarrier';
import { Placeholder } from '#/ui/Placeholder';
import { space } from '#/ui/theme';
import { type ChatLine, isHostSharing, type MobileHostState } from '../ground/hostState';
import { ChatBanner } from './ChatBanner';

const MAX_LENGTH = 2000;

export function ChatOverlays({ host }: { host: MobileHostState }) {
  const t = useTexts();
  const { chatBanner, chatDraft } = host;
  const sharing = isHostSharing(host.status);
  const isHeard = host.viewerCount > 0;
  const send = () => {
    host.sendChat(chatDraft);
    host.draftChat('');
  };
  return (
    <>
      {chatBanner && (
        <FaultBarrier key={chatBanner.seq} onFault={host.dismissChatBanner}>
          <ChatBanner banner={chatBanner} onDismiss={host.dismissChatBanner} />
        </FaultBarrier>
      )}
      <BottomSheet
        visible={host.isChatOpen}
        icon="chatbubble-ellipses-outline"
        title={t('chat.title')}
        subtitle={isHeard ? undefined : t(sharing ? 'guest.waiting' : 'session.ended')}
        closeLabel={t('common.close')}
        onClose={host.closeChat}
      >
        <Conversation lines={host.chatLines} />
        {sharing && (
          <Composer
            placeholder={t('chat.placeholder')}
            sendLabel={t('chat.send')}
            maxLength={MAX_LENGTH}
            text={chatDraft}
            onChange={host.draftChat}
            editable
            running={false}
            canSend={isHeard && chatDraft.trim() !== ''}
            onSend={send}
          />
        )}
      </BottomSheet>
    </>
  );
}

function Conversation({ lines }: { lines: readonly ChatLine[] }) {
  const t = useTexts();
  const list = useRef<ScrollViewInstance>(null);
  const showEnd = () => list.current?.scrollToEnd({ animated: false });
  if (lines.length === 0) return <Placeholder icon="chatbubbles-outline" text={t('chat.empty')} />;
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
      {lines.map(({ id, sender, text, isUnsent }) => (
        <Bubble
          key={id}
          text={text}
          isMine={sender === null}
          isLatest={id === lines.at(-1)?.id}
          sender={sender}
          note={isUnsent ? t('chat.notSent') : undefined}
        />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1 },
  lines: { gap: space.sm, padding: space.lg },
});
