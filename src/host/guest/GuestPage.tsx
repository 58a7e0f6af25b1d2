// The column in which the quick-support edition says everything, under its icon and name.
import type { ReactNode, Ref } from 'react';
import { ScrollView, type ScrollViewInstance, StyleSheet, Text, View } from 'react-native';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { BrandMark } from '#/ui/BrandMark';
import { PAGE_COLUMN } from '#/ui/pageColumn';
import { titleTrackingStyle } from '#/ui/rtl';
import { font, space, useColors } from '#/ui/theme';
import { useTopInset } from '#/ui/topInset';
import { Words } from '../parts/Words';

type GuestPageProps = {
  ref?: Ref<ScrollViewInstance>;
  subtitle?: string | undefined;
  children: ReactNode;
};

export function GuestPage({ ref, subtitle, children }: GuestPageProps) {
  const t = useTexts();
  const colors = useColors();
  const top = useTopInset();
  const tracking = titleTrackingStyle(useLanguage());
  return (
    <ScrollView ref={ref} style={{ marginTop: top }} contentContainerStyle={styles.page}>
      <View style={styles.header}>
        <BrandMark size={64} />
        <Text role="heading" style={[styles.title, tracking, { color: colors.text }]}>
          {t('guest.title')}
        </Text>
        {subtitle ? (
          <Words kind="body" centered>
            {subtitle}
          </Words>
        ) : null}
      </View>
      {children}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { ...PAGE_COLUMN, gap: space.lg, paddingVertical: space.lg },
  header: { alignItems: 'center', gap: space.sm, paddingTop: space.sm },
  title: { fontSize: font.h1, fontWeight: '700', textAlign: 'center' },
});
