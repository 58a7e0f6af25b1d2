// One message of the conversation and its time: one's own at the end side, the other's at the start.
import { StyleSheet, Text, View } from 'react-native';
import { textEndStyle } from '#/ui/rtl';
import { font, space } from '#/ui/theme';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';
import type { ChatEntry } from './useChat';

/**
 * Whether the entry is one's own decides the side, the less rounded corner, the background and the
 * colour of the time; the text itself looks the same on both sides.
 */
export function ChatBubble({ from, text, ts }: ChatEntry) {
  const isMine = from === 'me';
  return (
    <View style={[styles.bubble, isMine ? styles.mine : styles.theirs]}>
      <Text selectable style={styles.text}>
        {text}
      </Text>
      <Text style={[styles.time, textEndStyle(), isMine && styles.myTime]}>{formatClock(ts)}</Text>
    </View>
  );
}

/**
 * Reads the time in the phone's own time zone, on a 24-hour clock. Padding keeps both parts two
 * digits wide: five past nine gives 09:05, midnight 00:00.
 */
function formatClock(ts: number): string {
  const time = new Date(ts);
  const parts = [time.getHours(), time.getMinutes()];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}

/**
 * Sides and corners are named by start and end, so the two speakers change places where the layout
 * runs from right to left.
 */
const styles = StyleSheet.create({
  bubble: {
    maxWidth: '82%',
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: sessionRadius.panel,
  },
  mine: {
    alignSelf: 'flex-end',
    borderBottomEndRadius: space.xs,
    backgroundColor: '#2563eb',
  },
  theirs: {
    alignSelf: 'flex-start',
    borderBottomStartRadius: space.xs,
    backgroundColor: sessionColors.raised,
  },
  text: { color: sessionColors.text, fontSize: font.body, lineHeight: 21 },
  time: { marginTop: 2, color: sessionColors.faint, fontSize: font.micro },
  myTime: { color: 'rgba(255,255,255,0.8)' },
});
