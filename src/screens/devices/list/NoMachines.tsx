// What to do about a list without machines, or with this device alone; or that it could not be loaded.
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { PrimaryButton } from '#/ui/PrimaryButton';
import { font, radius, space, useColors } from '#/ui/theme';
import type { LoadError } from '../useMachines';

type NoMachinesProps = {
  error?: LoadError | null;
  /** This device is listed, so that the list is not empty. */
  hasOwn?: boolean;
  onRetry: () => void;
};

export function NoMachines({ error = null, hasOwn = false, onRetry }: NoMachinesProps) {
  const t = useTexts();
  const colors = useColors();
  return (
    <View role={error ? 'alert' : undefined} style={styles.notice}>
      <View style={[styles.circle, { backgroundColor: colors.accentSoft }]}>
        <Icon
          name={error ? 'cloud-offline-outline' : 'desktop-outline'}
          size={34}
          color={colors.accent}
        />
      </View>
      {!error && !hasOwn && (
        <Text role="heading" style={[styles.title, { color: colors.text }]}>
          {t('devices.emptyTitle')}
        </Text>
      )}
      <Text style={[styles.text, { color: colors.subtext }]}>
        {t(error ?? 'devices.emptySubtitle')}
      </Text>
      {error && <PrimaryButton label={t('common.retry')} icon="refresh" onPress={onRetry} />}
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
