// The small tab that puts the bars away, and brings them back.
import { Pressable, StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { described } from '#/ui/described';
import { Icon } from '#/ui/Icon';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';

type BarsTabProps = {
  barsShow: boolean;
  /** What waits for attention in the bars while they are away. */
  badge: number;
  onPress: () => void;
};

export function BarsTab({ barsShow, badge, onPress }: BarsTabProps) {
  const t = useTexts();
  return (
    <Pressable
      role="button"
      aria-label={t(barsShow ? 'session.hideUiA11y' : 'session.showUiA11y')}
      {...described(badge > 0 ? String(badge) : undefined)}
      hitSlop={{ top: 16, bottom: 10, left: 24, right: 24 }}
      onPress={onPress}
      style={({ pressed }) => [styles.tab, pressed && { opacity: 0.6 }]}
    >
      <Icon
        name={barsShow ? 'chevron-down' : 'chevron-up'}
        size={16}
        color={sessionColors.subtext}
      />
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
  tab: {
    width: 52,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: sessionRadius.pill,
    backgroundColor: sessionColors.bar,
  },
});
