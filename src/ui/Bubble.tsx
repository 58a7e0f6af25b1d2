// One message of a conversation: the user's own at the end side, the other's at the start.
import { StyleSheet, Text, View } from 'react-native';
import { live } from './live';
import { textEndStyle, textStartStyle } from './rtl';
import { font, radius, space, useColors } from './theme';

type BubbleProps = {
  text: string;
  isMine: boolean;
  /** The last of the conversation, which is read out when somebody else wrote it. */
  isLatest?: boolean;
  /** Who wrote it, where there can be several. */
  sender?: string | null;
  /** What is to know of it: when it was written, or that it reached nobody. */
  note?: string | undefined;
};

export function Bubble({ text, isMine, isLatest = false, sender, note }: BubbleProps) {
  const colors = useColors();
  return (
    <View
      {...(isLatest && !isMine && live('status'))}
      style={[
        styles.bubble,
        isMine ? styles.mine : styles.theirs,
        { backgroundColor: isMine ? colors.accentPressed : colors.bg },
      ]}
    >
      {sender ? (
        <Text style={[styles.sender, textStartStyle(), { color: colors.subtext }]}>{sender}</Text>
      ) : null}
      <Text selectable style={[styles.text, { color: isMine ? colors.onAccent : colors.text }]}>
        {text}
      </Text>
      {note ? (
        <Text
          style={[
            styles.note,
            textEndStyle(),
            { color: isMine ? colors.onAccent : colors.subtext },
          ]}
        >
          {note}
        </Text>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  bubble: {
    maxWidth: '86%',
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: radius.lg,
  },
  mine: { alignSelf: 'flex-end', borderBottomEndRadius: space.xs },
  theirs: { alignSelf: 'flex-start', borderBottomStartRadius: space.xs },
  sender: { fontSize: font.caption, lineHeight: 17 },
  text: { fontSize: font.body, lineHeight: 21 },
  note: { marginTop: 2, fontSize: font.micro, opacity: 0.85 },
});
