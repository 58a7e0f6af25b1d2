// Which of a host's folders shows, and the ways out of it: for every sheet that browses one.
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { type TextKey, useTexts } from '#/i18n/i18n';
import type { IconName } from '#/ui/Icon';
import { IconButton } from '#/ui/IconButton';
import { textStartStyle } from '#/ui/rtl';
import { font, space, useColors } from '#/ui/theme';
import { DRIVES_PATH, isListingSentinel } from '../engine/listing';
import { displayPath } from './panelPaths';

type PathBarProps = {
  path: string;
  /** Null or empty at a root. */
  parent: string | null;
  /** The empty path is the user's home. */
  onOpen: (path: string) => void;
  style?: StyleProp<ViewStyle>;
};

export function PathBar({ path, parent, onOpen, style }: PathBarProps) {
  const t = useTexts();
  const colors = useColors();
  const way = (icon: IconName, label: TextKey, to: string | null) => (
    <IconButton
      name={icon}
      size={20}
      accessibilityLabel={t(label)}
      disabled={to === null}
      onPress={() => to !== null && onOpen(to)}
    />
  );
  return (
    <View style={[styles.bar, style]}>
      {way('hardware-chip-outline', 'files.drives', DRIVES_PATH)}
      {way('home-outline', 'files.home', '')}
      {way('arrow-up-outline', 'files.up', parent || null)}
      <Text
        numberOfLines={1}
        ellipsizeMode="head"
        style={[styles.path, textStartStyle(), { color: colors.text }]}
      >
        {isListingSentinel(path) ? t('files.thisPc') : displayPath(path)}
      </Text>
      {way('refresh-outline', 'files.refresh', path)}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center' },
  path: { flex: 1, marginHorizontal: space.xs, fontFamily: 'monospace', fontSize: font.caption },
});
