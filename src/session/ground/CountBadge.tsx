// A number on an icon: how many things wait for attention there.
import { StyleSheet, Text } from 'react-native';
import { sessionColors, sessionRadius } from './sessionTheme';

export function CountBadge({ count }: { count: number }) {
  return count > 0 && <Text style={styles.badge}>{count > 9 ? '9+' : count}</Text>;
}

const styles = StyleSheet.create({
  badge: {
    position: 'absolute',
    top: -6,
    start: 12,
    minWidth: 17,
    paddingHorizontal: 4,
    borderRadius: sessionRadius.pill,
    overflow: 'hidden',
    backgroundColor: sessionColors.danger,
    color: sessionColors.onAccent,
    fontSize: 10,
    lineHeight: 16,
    fontWeight: '700',
    textAlign: 'center',
  },
});
