// The remote computer's folders, with nothing in them but the way on and the installers.
import { Pressable, StyleSheet, useWindowDimensions } from 'react-native';
import type { FileInfo } from '#/files/engine/listing';
import { PathBar } from '#/files/panel/PathBar';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { LongList } from '#/ui/LongList';
import { Notice } from '#/ui/Notice';
import { Placeholder } from '#/ui/Placeholder';
import { rowTops } from '#/ui/rowsInSight';
import { space, useColors } from '#/ui/theme';
import { Label } from '../shared/Label';
import type { InstallerFolder } from './useInstallerFolder';

type InstallerBrowserProps = {
  folder: InstallerFolder;
  /** An install is under way. */
  disabled: boolean;
  onSelect: (installer: FileInfo) => void;
};

export function InstallerBrowser({ folder, disabled, onSelect }: InstallerBrowserProps) {
  const { path, parent, entries, loading, error, open } = folder;
  const t = useTexts();
  const colors = useColors();
  const height = Math.ceil(22 * useWindowDimensions().fontScale) + 28;

  const draw = (entry: FileInfo) => (
    <Pressable
      key={entry.path}
      role="button"
      aria-label={entry.name}
      disabled={disabled}
      onPress={() => (entry.is_directory ? open(entry.path) : onSelect(entry))}
      style={({ pressed }) => [
        styles.row,
        { height, borderTopColor: colors.borderStrong },
        (pressed || disabled) && styles.faded,
      ]}
    >
      {entry.is_directory ? (
        <Icon name="folder" size={22} color={colors.accent} />
      ) : (
        <Icon name="cube-outline" size={22} color={colors.subtext} />
      )}
      <Label numberOfLines={1} style={styles.filling}>
        {entry.name}
      </Label>
      <Icon
        name={entry.is_directory ? 'chevron-forward' : 'download-outline'}
        size={18}
        color={colors.subtext}
      />
    </Pressable>
  );

  return (
    <>
      {error !== null && <Notice tone="error" text={error} />}
      <Label kind="detail" style={styles.hint}>
        {t('appInstall.hostHint')}
      </Label>
      <PathBar path={path} parent={parent} onOpen={open} style={styles.bar} />
      {loading ? (
        <Placeholder busy />
      ) : entries.length === 0 ? (
        // A folder that could not be read is not known to be empty.
        <Placeholder icon="cube-outline" text={error === null ? t('appInstall.empty') : ''} />
      ) : (
        <LongList
          items={entries}
          tops={rowTops(entries.map(() => height))}
          draw={draw}
          style={styles.filling}
          contentStyle={null}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  hint: { paddingHorizontal: space.lg, paddingTop: space.md },
  bar: { padding: space.sm },
  filling: { flex: 1 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    marginHorizontal: space.lg,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  faded: { opacity: 0.5 },
});
