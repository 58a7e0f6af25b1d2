// Every panel that a session opens over its picture, or beside it where the window is wide enough.
// `children` is all the rest of the session.
import { type ReactNode, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { ChatPlace } from './chat/ChatPlace';
import { useChat } from './chat/useChat';
import { SafetyCodePanel } from './connection/SafetyCodePanel';
import { ToolSheets } from './ToolSheets';

export function SessionPanels({ children }: { children?: ReactNode }) {
  const chat = useChat();
  const [isWriting, setWriting] = useState(false);
  // A touch beside the chat leaves it, so that the keyboard types on the remote machine again.
  const leaveChat = () => {
    if (isWriting) Keyboard.dismiss();
    return false;
  };
  return (
    <>
      <View style={styles.row}>
        <View style={styles.rest} onStartShouldSetResponderCapture={leaveChat}>
          {children}
        </View>
        <ChatPlace chat={chat} isWriting={isWriting} onWriting={setWriting} />
      </View>
      <SafetyCodePanel />
      <ToolSheets chatEntries={chat.entries} />
    </>
  );
}

const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: 'row' },
  rest: { flex: 1 },
});
