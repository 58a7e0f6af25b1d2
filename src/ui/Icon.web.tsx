// A page loads the icon font by itself, so it opens without the library's font loader and buttons.
import glyphs from '@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/Ionicons.json';
import { useSyncExternalStore } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Store } from '#/common/Store';
import { directionalIconStyle } from './rtl';

export type IconName = keyof typeof glyphs;

const FAMILY = 'ionicons';
const FILE: string = require('@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/Ionicons.ttf');

const hasFont = new Store(false);
new FontFace(FAMILY, `url("${FILE}")`).load().then(
  (font) => {
    document.fonts.add(font);
    hasFont.set(true);
  },
  (error: unknown) => console.warn('[App] the icons could not be loaded:', error),
);

export function Icon({ name, size, color }: { name: IconName; size: number; color: string }) {
  const shows = useSyncExternalStore(hasFont.subscribe, hasFont.get);
  return (
    <Text aria-hidden style={[styles.glyph, { fontSize: size, color }, directionalIconStyle(name)]}>
      {shows && String.fromCodePoint(glyphs[name])}
    </Text>
  );
}

const styles = StyleSheet.create({
  glyph: { fontFamily: FAMILY, fontWeight: 'normal', fontStyle: 'normal', userSelect: 'none' },
});
