// The top of a screen: the way back, a centred title, and at its end what the screen offers. The
// device's back button takes the same way.
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { IconButton } from './IconButton';
import { titleTrackingStyle } from './rtl';
import { font, space, useColors } from './theme';
import { useTopInset } from './topInset';
import { useBackButton } from './useBackButton';

type ScreenHeaderProps = {
  title: string;
  onBack?: (() => void) | undefined;
  backLabel?: string;
  /** One `IconButton`, or nothing. */
  children?: ReactNode;
};

export function ScreenHeader({ title, onBack, backLabel, children }: ScreenHeaderProps) {
  const t = useTexts();
  const colors = useColors();
  const top = useTopInset();
  const tracking = titleTrackingStyle(useLanguage());
  useBackButton(onBack ?? null);
  return (
    <View style={[styles.header, { paddingTop: top + space.sm, borderBottomColor: colors.border }]}>
      <View style={styles.side}>
        {onBack && (
          <IconButton
            name="chevron-back"
            color={colors.text}
            accessibilityLabel={backLabel ?? t('common.back')}
            onPress={onBack}
          />
        )}
      </View>
      <Text role="heading" style={[styles.title, tracking, { color: colors.text }]}>
        {title}
      </Text>
      <View style={styles.side}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingHorizontal: space.sm,
    paddingBottom: space.sm,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  side: { minWidth: 40 },
  title: { flex: 1, fontSize: font.h2, fontWeight: '700', textAlign: 'center' },
});
