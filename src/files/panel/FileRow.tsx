// One file or folder of a host's listing.
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { formatFileDate } from '#/i18n/dates';
import { useLanguage } from '#/i18n/i18n';
import { chosen } from '#/ui/chosen';
import { Icon, type IconName } from '#/ui/Icon';
import { leftToRight, textStartStyle } from '#/ui/rtl';
import { font, radius, space, useColors } from '#/ui/theme';
import { type FileInfo, isUnmeasured } from '../engine/listing';
import { formatSize } from './transferFigures';

const ICONS: readonly (readonly [IconName, readonly string[]])[] = [
  ['image-outline', ['jpg', 'jpeg', 'png', 'gif', 'bmp', 'webp', 'heic']],
  ['musical-notes-outline', ['mp3', 'wav', 'flac', 'aac', 'ogg', 'm4a']],
  ['videocam-outline', ['mp4', 'avi', 'mkv', 'mov', 'webm']],
  ['archive-outline', ['zip', 'rar', '7z', 'tar', 'gz']],
  ['document-text-outline', ['pdf', 'txt', 'doc', 'docx']],
];

function iconFor({ is_directory, extension }: FileInfo): IconName {
  if (is_directory) return 'folder';
  const kind = extension?.toLowerCase() ?? '';
  return ICONS.find(([, extensions]) => extensions.includes(kind))?.[0] ?? 'document-outline';
}

/** Empty where the host tells no time, or none that is one. */
function formatDate(seconds: number, language: string): string {
  return seconds > 0 ? formatFileDate(seconds * 1000, language) : '';
}

/** All rows are of one height, so that the list knows where each lies without drawing it. */
export const fileRowHeight = (fontScale: number) => Math.round(16 + 36 * Math.max(1, fontScale));

type FileRowProps = {
  entry: FileInfo;
  height: number;
  isSelected: boolean;
  onPress: (entry: FileInfo) => void;
};

export function FileRow({ entry, height, isSelected, onPress }: FileRowProps) {
  const colors = useColors();
  const language = useLanguage();
  const date = formatDate(entry.modified, language);
  const hasSize = !entry.is_directory && !isUnmeasured(entry);
  const size = hasSize ? formatSize(entry.size, language) : '';
  const isMarked = entry.is_directory || isSelected;
  return (
    <Pressable
      role="button"
      aria-label={[entry.name, date, size].filter(Boolean).join(', ')}
      {...((isSelected || !entry.is_directory) && chosen(isSelected))}
      onPress={() => onPress(entry)}
      style={({ pressed }) => [
        styles.row,
        { height },
        (isSelected || pressed) && { backgroundColor: colors.accentSoft },
      ]}
    >
      <Icon name={iconFor(entry)} size={22} color={isMarked ? colors.accent : colors.subtext} />
      <View style={styles.texts}>
        <Text
          numberOfLines={1}
          ellipsizeMode="middle"
          style={[styles.name, textStartStyle(), { color: colors.text }]}
        >
          {entry.name}
        </Text>
        {date !== '' && (
          <Text
            numberOfLines={1}
            style={[styles.fact, textStartStyle(), { color: colors.subtext }]}
          >
            {date}
          </Text>
        )}
      </View>
      {entry.is_directory ? (
        <Icon name="chevron-forward" size={16} color={colors.subtext} />
      ) : (
        <Text style={[styles.fact, { color: colors.subtext }]}>{leftToRight(size)}</Text>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingHorizontal: space.sm + 2,
    borderRadius: radius.md,
  },
  texts: { flex: 1 },
  name: { fontSize: font.body, lineHeight: 20 },
  fact: { fontSize: font.caption, lineHeight: 16 },
});
