// Short facts under a status; among them, by name, everybody who is in.
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon, type IconName } from '#/ui/Icon';
import { font, radius, space, useColors } from '#/ui/theme';
import type { HostValues } from '../ground/hostState';

type ChipsProps = Pick<HostValues, 'viewers' | 'viewOnlyCount' | 'restrictedCount'> & {
  clientId?: string | null;
};

/**
 * Viewers are keyed by `viewerId`, so two entries must not share one. An empty label falls back to
 * the text for an unknown viewer. The counts are compared with 0 because a bare 0 would itself be
 * rendered, outside any `Text`.
 */
export function Chips({ clientId, viewers, viewOnlyCount, restrictedCount }: ChipsProps) {
  const t = useTexts();
  // The counts alone bring up nothing: without an ID and with no viewers the whole row is gone.
  // The hook above must stay before this return, or the order of hooks would change between
  // renders.
  if (!clientId && viewers.length === 0) return null;
  return (
    <View style={styles.chips}>
      {clientId ? (
        // A screen reader would say one number of hundreds of millions.
        <Chip icon="finger-print" text={clientId} spoken={[...clientId].join(' ')} />
      ) : null}
      {viewers.map(({ viewerId, label }) => (
        <Chip key={viewerId} icon="person" text={label || t('sessionEvents.unknownViewer')} />
      ))}
      {viewOnlyCount > 0 && (
        <Chip icon="eye-outline" text={t('host.viewersBadgeViewOnly', { count: viewOnlyCount })} />
      )}
      {restrictedCount > 0 && (
        <Chip
          icon="shield-outline"
          text={t('host.viewersBadgeRestricted', { count: restrictedCount })}
        />
      )}
    </View>
  );
}

/**
 * `spoken` replaces `text` for a screen reader only: "123" is shown as it is and read as "1 2 3".
 * Without it the text itself is read.
 */
type ChipProps = { icon: IconName; text: string; spoken?: string };

/**
 * The icon also picks its own colour: green for a person, subdued for the rest.
 */
function Chip({ icon, text, spoken }: ChipProps) {
  const colors = useColors();
  return (
    <View style={[styles.chip, { backgroundColor: colors.inputBg, borderColor: colors.border }]}>
      <Icon name={icon} size={14} color={icon === 'person' ? colors.onlineGreen : colors.subtext} />
      <Text selectable aria-label={spoken} style={[styles.text, { color: colors.text }]}>
        {text}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  chip: {
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs + 2,
    paddingHorizontal: space.md,
    paddingVertical: space.xs + 2,
    borderRadius: radius.lg,
    borderWidth: StyleSheet.hairlineWidth,
  },
  text: { flexShrink: 1, fontSize: font.label, fontWeight: '600', fontVariant: ['tabular-nums'] },
});
