// One message of a conversation: the user's own at the end side, the other's at the start.
import { StyleSheet, Text, View } from 'react-native';
import { textStartStyle } from './rtl';
import { font, radius, space, useColors } from './theme';

type BubbleProps = {
  text: string;
  isMine: boolean;
  /** Who wrote it, where there can be several. */
  sender?: string | null;
};

export function Bubble({ text, isMine, sender }: BubbleProps) {
  const colors = useColors();
  return (
    <View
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
});
