// A field of the connect panel, with a glyph that tells the fields apart at a glance.
import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '#/ui/Icon';
import { TextField } from '#/ui/TextField';
import { space, useColors } from '#/ui/theme';

type GlyphFieldProps = ComponentProps<typeof TextField> & { glyph: IconName };

export function GlyphField({ glyph, style, inputStyle, ...field }: GlyphFieldProps) {
  const { subtext } = useColors();
  return (
    <View style={style}>
      <TextField {...field} inputStyle={[styles.input, inputStyle]} />
      <View pointerEvents="none" style={styles.glyph}>
        <Icon name={glyph} size={18} color={subtext} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  input: { paddingStart: 42 },
  glyph: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    start: space.md + 2,
    justifyContent: 'center',
  },
});
