/*
 * Draws the theme's tokens as they look in use: a line of text for each font size, a swatch for
 * each colour of the palette in force, raised boxes for the shadow levels, and the brand mark. The
 * first two groups walk the entries of `font` and of the colours, so a token added to the theme
 * shows up here by itself, while the shadow levels are listed by hand.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { BrandMark } from '../BrandMark';
import { textStartStyle } from '../rtl';
import { font, radius, shadow, space, useColors } from '../theme';
import { Samples } from './Samples';

export function TokenSamples() {
  const t = useTexts();
  const colors = useColors();
  // Shared by the captions of all three groups. In the font samples it is nested in a text of
  // another size, whose size and colour it would inherit if it didn't set both itself.
  const caption = { fontSize: font.micro, color: colors.subtext };
  return (
    <>
      <Samples of="Type">
        {Object.entries(font).map(([name, size]) => (
          <Text key={name} style={[textStartStyle(), { fontSize: size, color: colors.text }]}>
            {t('common.publisher')} <Text style={caption}>{`${name} ${size}`}</Text>
          </Text>
        ))}
      </Samples>
      <Samples of="Colours">
        <View style={styles.wrap}>
          {Object.entries(colors).map(([name, color]) => (
            <View key={name} style={styles.swatch}>
              <View
                style={[styles.color, { backgroundColor: color, borderColor: colors.borderStrong }]}
              />
              <Text style={caption}>{name}</Text>
            </View>
          ))}
        </View>
      </Samples>
      <Samples of="Shadows and brand">
        <View style={styles.wrap}>
          {([1, 2, 3] as const).map((level) => (
            <View
              key={level}
              style={[styles.raised, { backgroundColor: colors.cardElevated }, shadow(level)]}
            >
              <Text style={caption}>{level}</Text>
            </View>
          ))}
          <BrandMark />
        </View>
      </Samples>
    </>
  );
}

const styles = StyleSheet.create({
  wrap: { flexDirection: 'row', flexWrap: 'wrap', gap: space.lg },
  swatch: { width: 92, gap: space.xs },
  color: { height: 40, borderRadius: radius.sm, borderWidth: StyleSheet.hairlineWidth },
  raised: {
    width: 72,
    height: 72,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
  },
});
