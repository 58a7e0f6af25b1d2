// Says in the header of a sheet that messages have come, for it covers the button that would. It is none
// itself: some sheets end their work when they close, and that is for their own button.
import { StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { live } from '#/ui/live';
import { space, useColors } from '#/ui/theme';
import { CountBadge } from '../ground/CountBadge';

export function UnreadSign({ count }: { count: number }) {
  const t = useTexts();
  const { subtext } = useColors();
  return (
    <View
      {...live('status')}
      accessible
      aria-label={`${t('chat.toolLabel')}, ${count}`}
      style={styles.sign}
    >
      <Icon name="chatbubble-ellipses-outline" size={22} color={subtext} />
      <CountBadge count={count} />
    </View>
  );
}

const styles = StyleSheet.create({
  sign: { alignSelf: 'center', marginEnd: space.md },
});
