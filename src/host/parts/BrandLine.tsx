// The organisation behind a technician, in its own colour.
import { Image, StyleSheet, View } from 'react-native';
import type { PublicBranding } from '#/api/organizations';
import { useTexts } from '#/i18n/i18n';
import { brandTint } from '#/ui/brandTint';
import { radius, space, useColors } from '#/ui/theme';
import { nameInALine } from '../ground/bannerText';
import { Words } from './Words';

/** With a longer one, the app's own words about it would be cut off. */
const NAME_LENGTH = 40;

type BrandLineProps = {
  branding: PublicBranding;
  says: 'branding.consentFrom' | 'branding.guestServicedBy';
  logoSize: { width: number; height: number };
};

export function BrandLine({ branding, says, logoSize }: BrandLineProps) {
  const t = useTexts();
  const colors = useColors();
  const tint = brandTint(branding.colorPrimary);
  const look = {
    borderStartColor: tint?.borderColor ?? colors.accent,
    backgroundColor: tint?.backgroundColor ?? colors.accentSoft,
  };
  return (
    <View style={[styles.line, look]}>
      {branding.logo && (
        <Image
          accessibilityIgnoresInvertColors
          aria-hidden
          source={{ uri: branding.logo }}
          resizeMode="contain"
          style={logoSize}
        />
      )}
      <View style={styles.text}>
        {/* The organisation's own words must leave room for the app's. */}
        <Words color={colors.text} mostLines={2}>
          {t(says, { name: nameInALine(branding.name, NAME_LENGTH) })}
        </Words>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingVertical: space.sm,
    paddingHorizontal: space.md,
    borderStartWidth: 4,
    borderRadius: radius.sm,
  },
  text: { flex: 1 },
});
