// Puts the chat where the window has room for it: beside the picture, which stays in use, or over it.
import { useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { BottomSheet } from '#/ui/BottomSheet';
import { useSession } from '../ground/SessionContext';
import { useTakesText } from '../ground/textFocus';
import { ChatPanel } from './ChatPanel';
import { SidePanel } from './SidePanel';
import type { Chat } from './useChat';

/** From this width on the picture is still large beside a panel. */
const WIDE = 960;
const LOW = 480;

type ChatPlaceProps = {
  chat: Chat;
  /** The keys are for the chat beside the picture: for its line, or one of its buttons. */
  isWriting: boolean;
  onWriting: (isWriting: boolean) => void;
};

export function ChatPlace({ chat, isWriting, onWriting }: ChatPlaceProps) {
  const t = useTexts();
  const { panels } = useSession();
  const { width, height } = useWindowDimensions();
  const [keyboardOpen, setKeyboardOpen] = useState(false);

  const visible = panels.isOpen('chat');
  const isBeside = width >= WIDE;
  useTakesText(visible && isBeside && isWriting);

  const frame = {
    title: t('chat.title'),
    icon: 'chatbubble-ellipses-outline',
    closeLabel: t('common.close'),
    diagName: 'chat',
    onClose: () => {
      onWriting(false);
      panels.toggle('chat', false);
    },
  } as const;
  const content = <ChatPanel chat={chat} />;
  if (isBeside) {
    return (
      visible && (
        <SidePanel {...frame} onFocusChange={onWriting}>
          {content}
        </SidePanel>
      )
    );
  }
  // On its side, a phone has no room to give away; nor has anything wide under an open keyboard.
  const isTight = width > height && (keyboardOpen || height < LOW);
  return (
    <BottomSheet
      {...frame}
      visible={visible}
      height={isTight ? '100%' : '80%'}
      onKeyboardOpenChange={setKeyboardOpen}
    >
      {content}
    </BottomSheet>
  );
}
