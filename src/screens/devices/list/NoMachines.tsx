// What to do about a list without machines, or with this device alone.
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { font, radius, space, useColors } from '#/ui/theme';

type NoMachinesProps = {
  /** This device is listed, so that the list is not empty. */
  hasOwn?: boolean;
};

export function NoMachines({ hasOwn = false }: NoMachinesProps) {
  const t = useTexts();
  const colors = useColors();
  return (
    <View style={styles.notice}>
      <View style={[styles.circle, { backgroundColor: colors.accentSoft }]}>
        <Icon name="desktop-outline" size={34} color={colors.accent} />
      </View>
      {!hasOwn && (
        <Text role="heading" style={[styles.title, { color: colors.text }]}>
          {t('devices.emptyTitle')}
        </Text>
      )}
      <Text style={[styles.text, { color: colors.subtext }]}>{t('devices.emptySubtitle')}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  notice: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.md,
    paddingHorizontal: space.lg,
    paddingVertical: space.xxl,
  },
  circle: {
    width: 76,
    height: 76,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
  },
  title: { fontSize: font.h2, fontWeight: '700', textAlign: 'center' },
  text: { maxWidth: 420, fontSize: font.body, lineHeight: 22, textAlign: 'center' },
});
