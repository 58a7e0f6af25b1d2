// The conversation, the newest of it in sight, and the line to write the next message in.
import { useRef } from 'react';
import { Pressable, StyleSheet, Text, TextInput, type TextInputInstance, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { enterSends } from '#/ui/enterSends';
import { growsFromOneLine } from '#/ui/growsFromOneLine';
import { Icon } from '#/ui/Icon';
import { inputStartStyle, textStartStyle } from '#/ui/rtl';
import { font, space } from '#/ui/theme';
import { useConnection } from '../connection/ConnectionContext';
import { sessionStatusText } from '../connection/sessionSituation';
import { useSession } from '../ground/SessionContext';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import { useSessionKeyboard } from '../keyboard/KeyboardContext';
import { ChatList } from './ChatList';
import type { Chat } from './useChat';

const MAX_LENGTH = 2000;

export function ChatPanel({ chat }: { chat: Chat }) {
  const t = useTexts();
  const { hostLabel, panels } = useSession();
  const { situation, errorKey } = useConnection();
  const isConnected = situation === 'connected';
  const { isAttached } = useSessionKeyboard();
  const { draft, isUnsent, write, send } = chat;
  const canSend = isConnected && draft.trim() !== '';
  const line = useRef<TextInputInstance>(null);
  return (
    <>
      <ChatList entries={chat.entries} />
      {isUnsent && isConnected && (
        <Text role="alert" style={[styles.hint, textStartStyle(), styles.unsent]}>
          {t('errors.network')}
        </Text>
      )}
      {/* The chat may hide whatever else says why nobody can write. */}
      {!isConnected && (
        <Text role="status" style={[styles.hint, textStartStyle()]}>
          {t(sessionStatusText(situation, errorKey), { id: hostLabel })}
        </Text>
      )}
      <View style={styles.line}>
        <TextInput
          ref={line}
          style={[styles.input, inputStartStyle(), !isConnected && styles.faded]}
          // Whoever has a keyboard types right after opening the chat, and not for the remote machine.
          autoFocus={isAttached}
          value={draft}
          onChangeText={write}
          {...enterSends(() => canSend && send())}
          // One keyboard can't type in two places.
          onFocus={() => panels.toggle('keyboard', false)}
          readOnly={!isConnected}
          placeholder={t('chat.placeholder')}
          aria-label={t('chat.placeholder')}
          placeholderTextColor={sessionColors.faint}
          maxLength={MAX_LENGTH}
          {...growsFromOneLine}
          disableFullscreenUI
        />
        <Pressable
          role="button"
          aria-label={t('chat.send')}
          disabled={!canSend}
          onPress={() => {
            send();
            if (isAttached) line.current?.focus();
          }}
          style={({ pressed }) => [styles.send, (pressed || !canSend) && styles.faded]}
        >
          <Icon name="send" size={18} color={sessionColors.onAccent} />
        </Pressable>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  hint: {
    paddingHorizontal: space.lg,
    paddingBottom: space.sm,
    color: sessionColors.subtext,
    fontSize: font.label,
  },
  unsent: { color: sessionColors.dangerText },
  line: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    gap: space.sm,
    paddingHorizontal: space.md,
    paddingTop: space.sm,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: sessionColors.border,
  },
  input: {
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    maxHeight: 96,
    paddingHorizontal: space.md,
    paddingVertical: 11,
    borderRadius: sessionRadius.panel,
    backgroundColor: sessionColors.raised,
    color: sessionColors.text,
    fontSize: font.body,
    lineHeight: 20,
  },
  send: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: sessionRadius.pill,
    backgroundColor: sessionColors.accent,
  },
  faded: { opacity: 0.45 },
});
