// The small tab that puts the bars away, and brings them back.
import { Pressable, StyleSheet } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';

export function BarsTab({ barsShow, onPress }: { barsShow: boolean; onPress: () => void }) {
  const t = useTexts();
  return (
    <Pressable
      role="button"
      aria-label={t(barsShow ? 'session.hideUiA11y' : 'session.showUiA11y')}
      hitSlop={{ top: 16, bottom: 10, left: 24, right: 24 }}
      onPress={onPress}
      style={({ pressed }) => [styles.tab, pressed && { opacity: 0.6 }]}
    >
      <Icon
        name={barsShow ? 'chevron-down' : 'chevron-up'}
        size={16}
        color={sessionColors.subtext}
      />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  tab: {
    width: 52,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: sessionRadius.pill,
    backgroundColor: sessionColors.bar,
  },
});
