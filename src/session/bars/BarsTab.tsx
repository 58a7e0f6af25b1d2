// The small tab that puts the bars away, and brings them back.
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { described } from '#/ui/described';
import { Icon } from '#/ui/Icon';
import { font, space } from '#/ui/theme';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';

type BarsTabProps = {
  barsShow: boolean;
  /** What waits for attention in the bars while they are away. */
  badge: number;
  /** The keys that are held meanwhile. */
  holds: string;
  onPress: () => void;
};

export function BarsTab({ barsShow, badge, holds, onPress }: BarsTabProps) {
  const t = useTexts();
  return (
    <Pressable
      role="button"
      aria-label={t(barsShow ? 'session.hideUiA11y' : 'session.showUiA11y')}
      {...described(holds, badge > 0 ? String(badge) : undefined)}
      hitSlop={{ top: 16, bottom: 10, left: 24, right: 24 }}
      onPress={onPress}
      style={({ pressed }) => [styles.tab, holds !== '' && styles.lit, pressed && { opacity: 0.6 }]}
    >
      {holds ? (
        <Text maxFontSizeMultiplier={1.3} style={styles.holds}>
          {holds}
        </Text>
      ) : (
        <Icon
          name={barsShow ? 'chevron-down' : 'chevron-up'}
          size={16}
          color={sessionColors.subtext}
        />
      )}
      {badge > 0 && <View style={styles.badge} />}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  badge: {
    position: 'absolute',
    top: 2,
    end: 8,
    width: 9,
    height: 9,
    borderRadius: 5,
    backgroundColor: sessionColors.danger,
  },
  holds: { color: sessionColors.onAccent, fontSize: font.micro, fontWeight: '600' },
  lit: { backgroundColor: sessionColors.accent },
  tab: {
    minWidth: 52,
    paddingHorizontal: space.sm,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: sessionRadius.pill,
    backgroundColor: sessionColors.bar,
  },
});
