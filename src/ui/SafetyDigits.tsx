// A safety code, laid out the same at both ends: its groups run from left to right in every language,
// and it is made smaller, never cut, where there is little room.
import { useState } from 'react';
import { StyleSheet, Text, useWindowDimensions } from 'react-native';

const GROUPS_A_LINE = 3;
const LARGEST = 27;
/** How many times its font size a line is wide, in a wide font. */
const LINE_WIDTH = 12.2;

export function SafetyDigits({ code, color }: { code: string; color: string }) {
  const { fontScale } = useWindowDimensions();
  const [width, setWidth] = useState(0);
  const fitting = Math.floor(width / LINE_WIDTH / fontScale);
  const fontSize = width > 0 ? Math.min(LARGEST, fitting) : LARGEST;
  const groups = code.split(' ');
  const lines = [groups.slice(0, GROUPS_A_LINE), groups.slice(GROUPS_A_LINE)].map(
    (line) => `\u2066${line.join('  ')}\u2069`,
  );
  // A screen reader would say one large number a group.
  const spoken = groups.map((group) => [...group].join(' ')).join(', ');
  return (
    <Text
      selectable
      aria-label={spoken}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={[styles.digits, { color, fontSize, lineHeight: Math.round(1.55 * fontSize) }]}
    >
      {lines.join('\n')}
    </Text>
  );
}

const styles = StyleSheet.create({
  digits: { width: '100%', fontWeight: '700', fontVariant: ['tabular-nums'], textAlign: 'center' },
});
