// The conversation, the newest of it in sight, and the line to write the next message in.
import { useRef } from 'react';
import type { TextInputInstance } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Composer } from '#/ui/Composer';
import { Notice, OfflineNotice } from '#/ui/Notice';
import { useStatusText } from '../connection/useStatusText';
import { useSession } from '../ground/SessionContext';
import { useSessionKeyboard } from '../keyboard/KeyboardContext';
import { ChatList } from './ChatList';
import type { Chat } from './useChat';

const MAX_LENGTH = 2000;

export function ChatPanel({ chat }: { chat: Chat }) {
  const t = useTexts();
  const { panels, status } = useSession();
  const isConnected = status === 'connected';
  const statusText = useStatusText();
  const { isAttached } = useSessionKeyboard();
  const { draft, isUnsent, write, send } = chat;
  const line = useRef<TextInputInstance>(null);
  return (
    <>
      {/* The chat may hide whatever else says why nobody can write. */}
      {!isConnected && <OfflineNotice text={statusText} />}
      <ChatList entries={chat.entries} />
      {isUnsent && isConnected && <Notice tone="error" text={t('errors.network')} />}
      <Composer
        field={line}
        // Whoever has a keyboard types right after opening the chat, and not for the remote machine.
        autoFocus={isAttached}
        hasKeyboard={isAttached}
        // One keyboard can't type in two places.
        onFocus={() => panels.toggle('keyboard', false)}
        placeholder={t('chat.placeholder')}
        sendLabel={t('chat.send')}
        maxLength={MAX_LENGTH}
        text={draft}
        onChange={write}
        editable={isConnected}
        canSend={isConnected && draft.trim() !== ''}
        onSend={() => {
          send();
          if (isAttached) line.current?.focus();
        }}
      />
    </>
  );
}
