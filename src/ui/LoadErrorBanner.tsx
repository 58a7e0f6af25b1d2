// Something could not be loaded or renewed; the user may try again.
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon } from './Icon';
import { LinkButton } from './LinkButton';
import { live } from './live';
import { textStartStyle } from './rtl';
import { font, radius, space, useColors } from './theme';

export function LoadErrorBanner({ text, onRetry }: { text: string; onRetry: () => void }) {
  const t = useTexts();
  const { error, errorSoft } = useColors();
  return (
    <View {...live('alert')} style={[styles.banner, { backgroundColor: errorSoft }]}>
      <Icon name="warning-outline" size={20} color={error} />
      <Text style={[styles.text, textStartStyle(), { color: error }]}>{text}</Text>
      <LinkButton label={t('common.retry')} onPress={onRetry} />
    </View>
  );
}

const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingStart: space.md,
    paddingEnd: space.xs,
    paddingVertical: space.xs,
    borderRadius: radius.md,
  },
  text: { flex: 1, paddingVertical: space.xs, fontSize: font.label, lineHeight: 18 },
});
