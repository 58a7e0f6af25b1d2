// The top of every view of the screen: whose app this is.
import { StyleSheet, Text, View } from 'react-native';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { BrandMark } from '#/ui/BrandMark';
import { titleTrackingStyle } from '#/ui/rtl';
import { font, space, useColors } from '#/ui/theme';

export function LoginHead() {
  const t = useTexts();
  const colors = useColors();
  const tracking = titleTrackingStyle(useLanguage());
  return (
    <View style={styles.head}>
      <BrandMark size={84} />
      <Text role="heading" style={[styles.title, tracking, { color: colors.text }]}>
        {t('common.appName')}
      </Text>
      <Text style={[styles.publisher, { color: colors.subtext }]}>{t('common.publisher')}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  head: { alignItems: 'center' },
  title: { marginTop: space.lg, fontSize: font.h1, lineHeight: 33, fontWeight: '800' },
  publisher: { marginTop: 2, fontSize: font.label, lineHeight: 18 },
});
