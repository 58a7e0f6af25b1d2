// Says in the header of a sheet that messages have come, for it covers the button that would. It is none
// itself: some sheets end their work when they close, and that is for their own button.
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { live } from '#/ui/live';
import { font, space } from '#/ui/theme';
import { sessionColors, sessionRadius } from '../ground/sessionTheme';

export function UnreadSign({ count }: { count: number }) {
  const t = useTexts();
  return (
    <View
      {...live('status')}
      accessible
      aria-label={`${t('chat.toolLabel')}, ${count}`}
      style={styles.sign}
    >
      <Icon name="chatbubble-ellipses" size={14} color={sessionColors.onAccent} />
      <Text maxFontSizeMultiplier={1.3} style={styles.count}>
        {count > 9 ? '9+' : count}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  sign: {
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    paddingHorizontal: space.sm,
    paddingVertical: 3,
    borderRadius: sessionRadius.pill,
    backgroundColor: sessionColors.danger,
  },
  count: { color: sessionColors.onAccent, fontSize: font.caption, fontWeight: '700' },
});
