// What fills the file panel where there is no list to show. Without an icon it shows a spinner.
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon, type IconName } from '#/ui/Icon';
import { font, space, useColors } from '#/ui/theme';

type PlaceholderProps = { icon?: IconName; text?: string; hint?: string };

export function Placeholder({ icon, text, hint }: PlaceholderProps) {
  const t = useTexts();
  const colors = useColors();
  return (
    <View style={styles.place}>
      {icon ? (
        <Icon name={icon} size={40} color={colors.offlineGray} />
      ) : (
        <ActivityIndicator aria-label={t('common.loading')} color={colors.accent} />
      )}
      {text && <Text style={[styles.text, { color: colors.subtext }]}>{text}</Text>}
      {hint && <Text style={[styles.hint, { color: colors.subtext }]}>{hint}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  place: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.sm,
    paddingHorizontal: space.xxl,
    overflow: 'hidden',
  },
  text: { fontSize: font.body, textAlign: 'center' },
  hint: { fontSize: font.caption, textAlign: 'center' },
});
