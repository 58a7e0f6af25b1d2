// Fills the place of a screen, or of its body, that isn't there yet.
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { useColors } from './theme';

export function LoadingPage() {
  const t = useTexts();
  const { accent } = useColors();
  return (
    <View style={styles.page}>
      <ActivityIndicator size="large" color={accent} accessibilityLabel={t('common.loading')} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
