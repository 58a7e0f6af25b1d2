// Above a folder's entries: where it is and the ways out of it, the search, and the order. The three
// groups share rows where there is room.
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { type TextKey, useTexts } from '#/i18n/i18n';
import { chosen } from '#/ui/chosen';
import { Icon, type IconName } from '#/ui/Icon';
import { IconButton } from '#/ui/IconButton';
import { TextField } from '#/ui/TextField';
import { font, radius, space, useColors } from '#/ui/theme';
import type { SortKey } from '../engine/listing';
import { newFolderButtonState } from './createRemoteFolder';
import { PathBar } from './PathBar';
import type { FolderState, RemoteFolder } from './RemoteFolder';

const MAX_FILTER_LENGTH = 260;
const SORT_CHIPS: readonly (readonly [SortKey, TextKey])[] = [
  ['name', 'files.colName'],
  ['modified', 'files.colModified'],
  ['size', 'files.colSize'],
];

type FolderControlsProps = { folder: RemoteFolder; state: FolderState; hostIsAndroid: boolean };

export function FolderControls({ folder, state, hostIsAndroid }: FolderControlsProps) {
  const t = useTexts();
  const colors = useColors();
  const { path, parentPath, query, showsHidden, isLoading } = state;
  const newFolder = newFolderButtonState({ hostIsAndroid, loading: isLoading, remotePath: path });
  return (
    <View style={[styles.controls, { borderBottomColor: colors.border }]}>
      <PathBar
        path={path}
        parent={parentPath}
        onOpen={(place) => void folder.open(place)}
        style={styles.place}
      />

      <View style={[styles.group, styles.search]}>
        <TextField
          value={query.filter}
          onChangeText={(filter) => folder.search(filter)}
          placeholder={t('files.search')}
          maxLength={MAX_FILTER_LENGTH}
          autoCapitalize="none"
          autoCorrect={false}
          returnKeyType="search"
          disableFullscreenUI
          style={styles.field}
          inputStyle={styles.input}
          start={<Icon name="search-outline" size={16} color={colors.subtext} />}
          end={
            query.filter !== '' && (
              <IconButton
                name="close-circle"
                size={18}
                accessibilityLabel={t('files.searchClear')}
                onPress={() => folder.search('')}
              />
            )
          }
        />
        {newFolder !== 'hidden' && (
          <BarButton
            icon="folder-outline"
            label="files.newFolder"
            testID="files-new-folder"
            disabled={newFolder === 'disabled'}
            hint={newFolder === 'disabled' && !isLoading ? t('files.newFolderPickFolder') : ''}
            onPress={() => folder.openDialog()}
          >
            <View style={[styles.badge, { backgroundColor: colors.accent }]}>
              <Icon name="add" size={11} color={colors.onAccent} />
            </View>
          </BarButton>
        )}
        <BarButton
          icon={showsHidden ? 'eye-outline' : 'eye-off-outline'}
          label="files.showHidden"
          isOn={showsHidden}
          onPress={() => folder.toggleHidden()}
        />
      </View>

      <View style={[styles.group, styles.chips]}>
        {SORT_CHIPS.map(([key, label]) => {
          const isCurrent = key === query.sortKey;
          const color = isCurrent ? colors.accent : colors.subtext;
          const arrow = query.sortDir === 'asc' ? 'chevron-up' : 'chevron-down';
          return (
            <Pressable
              key={key}
              role="button"
              aria-label={`${t(label)}, ${t('files.sortBy')}`}
              {...chosen(isCurrent)}
              hitSlop={space.xs}
              onPress={() => folder.sortBy(key)}
              style={[styles.chip, isCurrent && { backgroundColor: colors.accentSoft }]}
            >
              <Text style={[styles.chipLabel, { color }]}>{t(label)}</Text>
              {isCurrent && <Icon name={arrow} size={14} color={color} />}
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

type BarButtonProps = {
  icon: IconName;
  label: TextKey;
  onPress: () => void;
  disabled?: boolean;
  /** Of a button that switches something on and off. */
  isOn?: boolean;
  hint?: string;
  testID?: string;
  children?: ReactNode;
};

function BarButton({ icon, label, isOn, hint, children, ...pressable }: BarButtonProps) {
  const t = useTexts();
  const colors = useColors();
  return (
    <Pressable
      {...pressable}
      {...(isOn !== undefined && chosen(isOn))}
      role="button"
      aria-label={t(label)}
      accessibilityHint={hint}
      style={({ pressed }) => [
        styles.button,
        (isOn || pressed) && { backgroundColor: colors.accentSoft },
        pressable.disabled && styles.dimmed,
      ]}
    >
      <Icon name={icon} size={20} color={isOn ? colors.accent : colors.subtext} />
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  controls: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: space.xs,
    paddingHorizontal: space.sm,
    paddingVertical: space.xs,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  group: { flexDirection: 'row', alignItems: 'center' },
  place: { flexGrow: 3, flexShrink: 1, flexBasis: 400 },
  search: { flexGrow: 1, flexShrink: 1, flexBasis: 250 },
  chips: { flexShrink: 1, flexWrap: 'wrap', gap: space.xs, paddingHorizontal: space.sm },
  field: { flex: 1, minHeight: 42, marginHorizontal: space.sm },
  input: { paddingVertical: space.sm, paddingStart: space.sm, fontSize: font.label + 1 },
  button: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
  },
  dimmed: { opacity: 0.4 },
  badge: { position: 'absolute', end: 6, bottom: 8, padding: 1, borderRadius: radius.pill },
  chip: {
    minHeight: 32,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    paddingHorizontal: space.sm + 2,
    borderRadius: radius.pill,
  },
  chipLabel: { fontSize: font.caption, fontWeight: '600' },
});
