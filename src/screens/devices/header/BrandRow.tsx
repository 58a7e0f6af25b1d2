// The organisation that the user works for, in its own colour.
import { Image, StyleSheet, Text, View } from 'react-native';
import type { OrgBranding } from '#/api/useOrgBranding';
import { brandTint } from '#/ui/brandTint';
import { textStartStyle } from '#/ui/rtl';
import { font, radius, space, useColors } from '#/ui/theme';

export function BrandRow({ branding: { name, logo, colorPrimary } }: { branding: OrgBranding }) {
  const colors = useColors();
  const tint = brandTint(colorPrimary);
  return (
    <View
      style={[
        styles.row,
        tint && [
          styles.tinted,
          { backgroundColor: tint.backgroundColor, borderStartColor: tint.borderColor },
        ],
      ]}
    >
      {logo && (
        <Image
          accessibilityIgnoresInvertColors
          aria-hidden
          source={{ uri: logo }}
          resizeMode="contain"
          style={styles.logo}
        />
      )}
      <Text
        numberOfLines={1}
        style={[styles.name, textStartStyle(), { color: tint ? colors.text : colors.subtext }]}
      >
        {name}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    marginBottom: space.xs,
  },
  tinted: {
    paddingVertical: space.xs,
    paddingHorizontal: space.sm + 2,
    borderStartWidth: 4,
    borderRadius: radius.sm,
  },
  logo: { width: 56, height: 24 },
  name: { flexShrink: 1, fontSize: font.label, fontWeight: '600' },
});
