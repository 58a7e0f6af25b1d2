// A safety code, laid out the same at both ends: its groups run from left to right in every language.
import { StyleSheet, Text } from 'react-native';

const GROUPS_A_LINE = 3;

export function SafetyDigits({ code, color }: { code: string; color: string }) {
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
      adjustsFontSizeToFit
      numberOfLines={2}
      style={[styles.digits, { color }]}
    >
      {lines.join('\n')}
    </Text>
  );
}

const styles = StyleSheet.create({
  digits: {
    fontSize: 27,
    lineHeight: 42,
    fontWeight: '700',
    fontVariant: ['tabular-nums'],
    textAlign: 'center',
  },
});
