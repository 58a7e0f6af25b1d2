// The safety code of a viewer whom the user let in, to be compared with the one that viewer reads out.
import { StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Card } from '#/ui/Card';
import { Icon } from '#/ui/Icon';
import { IconButton } from '#/ui/IconButton';
import { SafetyDigits } from '#/ui/SafetyDigits';
import { radius, space, useColors } from '#/ui/theme';
import type { HostSafetyCode } from '../ground/hostState';
import { Words } from '../parts/Words';

type SafetyCodeCardProps = { shown: HostSafetyCode; onDismiss: () => void };

export function SafetyCodeCard({ shown, onDismiss }: SafetyCodeCardProps) {
  const t = useTexts();
  const colors = useColors();
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <Icon name="shield-checkmark" size={20} color={colors.accent} />
        <View style={styles.title}>
          <Words kind="title">{t('security.title')}</Words>
        </View>
        <IconButton name="close" accessibilityLabel={t('security.dismiss')} onPress={onDismiss} />
      </View>
      <Words>{t('security.hostBody')}</Words>
      <Words color={colors.text}>
        {t('security.requester', { id: shown.requesterEmail || shown.viewerId })}
      </Words>
      <View style={[styles.code, { backgroundColor: colors.inputBg }]}>
        <SafetyDigits code={shown.code} color={colors.text} />
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.sm, paddingTop: space.sm },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.sm, marginEnd: -space.sm },
  title: { flex: 1 },
  code: { paddingVertical: space.sm, borderRadius: radius.md },
});
