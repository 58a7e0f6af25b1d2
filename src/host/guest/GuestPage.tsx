// The column in which the quick-support edition says everything, under its icon and name.
import type { ReactNode, Ref } from 'react';
import {
  ScrollView,
  type ScrollViewInstance,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { BrandMark } from '#/ui/BrandMark';
import { PAGE_COLUMN } from '#/ui/pageColumn';
import { titleTrackingStyle } from '#/ui/rtl';
import { font, space, useColors } from '#/ui/theme';
import { useTopInset } from '#/ui/topInset';
import { Words } from '../parts/Words';

/** In a lower window the name would push the code that is to be read out below the edge. */
const LOW = 500;

type GuestPageProps = {
  ref?: Ref<ScrollViewInstance>;
  subtitle?: string | undefined;
  children: ReactNode;
};

export function GuestPage({ ref, subtitle, children }: GuestPageProps) {
  const t = useTexts();
  const colors = useColors();
  const top = useTopInset();
  const isLow = useWindowDimensions().height < LOW;
  const tracking = titleTrackingStyle(useLanguage());
  return (
    <ScrollView ref={ref} style={{ marginTop: top }} contentContainerStyle={styles.page}>
      <View style={styles.header}>
        <View style={[styles.brand, isLow && styles.inARow]}>
          <BrandMark size={isLow ? 32 : 64} />
          <Text role="heading" style={[styles.title, tracking, { color: colors.text }]}>
            {t('guest.title')}
          </Text>
        </View>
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
  brand: { alignItems: 'center', gap: space.sm },
  inARow: { flexDirection: 'row' },
  title: { fontSize: font.h1, fontWeight: '700', textAlign: 'center' },
});
