// One machine: what it is, how it is, and what can be done with it. It is drawn again only when one
// of its own values changes, however long the list.
import { memo } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '#/i18n/i18n';
import { Icon, type IconName } from '#/ui/Icon';
import { live } from '#/ui/live';
import { textStartStyle } from '#/ui/rtl';
import { font, radius, space, useColors } from '#/ui/theme';
import { deviceDisplayName } from '../machineNames';
import type { Stillness } from '../Stillness';
import { deviceKind } from './deviceKind';
import { type MachineHands, RowButtons } from './RowButtons';
import { badgesOf, hasButtonsBelow, outcomesOf, ROW, type RowState } from './rowShape';

type MachineRowProps = RowState & {
  /** Another machine is on that can send the wake-up packet. */
  canBeWoken: boolean;
  /** When it was last seen, for another one that is offline. */
  seen: string | null;
  minHeight: number;
  /** Hears that the time of a machine's last sign takes two lines. */
  onLongSeen: () => void;
  hands: MachineHands;
  still: Stillness;
};

const KIND_ICON = {
  desktop: 'desktop-outline',
  tablet: 'tablet-portrait-outline',
  phone: 'phone-portrait-outline',
} as const;

export const MachineRow = memo(function MachineRow({
  canBeWoken,
  seen,
  minHeight,
  onLongSeen,
  hands,
  still,
  ...state
}: MachineRowProps) {
  const t = useTexts();
  const colors = useColors();
  const { machine, isOwn, narrow } = state;
  const { isOnline } = machine;
  const name = deviceDisplayName(machine);
  const status = t(isOnline ? 'devices.statusOnline' : 'devices.statusOffline');
  const { inSession, station } = badgesOf(machine);
  const badges = (inSession || station) && <Badges inSession={inSession} station={station} />;
  const title = (
    // What a press goes to has said it, but for this very device's row.
    <Text
      aria-hidden={!isOwn}
      numberOfLines={1}
      style={[styles.name, textStartStyle(), { color: colors.text }]}
    >
      {name}
    </Text>
  );
  const detail = (text: string, lines = 1) => (
    <Text
      numberOfLines={lines}
      style={[styles.details, textStartStyle(), { color: colors.subtext }]}
    >
      {text}
    </Text>
  );
  const facts = `${machine.platform} · ${machine.clientId}`;

  const mayBeTaller = narrow && seen !== null && !state.longSeen;
  return (
    <View
      onLayout={
        mayBeTaller
          ? ({ nativeEvent: { layout } }) => {
              if (layout.height > minHeight + ROW.line / 2) onLongSeen();
            }
          : undefined
      }
      style={[
        styles.row,
        { minHeight, backgroundColor: colors.cardBg, borderColor: colors.border },
      ]}
    >
      <Pressable
        role="button"
        aria-label={isOwn ? t('devices.thisDevice') : t('devices.machineA11y', { name, status })}
        disabled={!isOnline || isOwn}
        {...still.presses(() => hands.connect(machine), machine.id)}
        style={({ pressed }) => [
          StyleSheet.absoluteFill,
          styles.press,
          pressed && { backgroundColor: colors.accentSoft },
        ]}
      />
      <View
        pointerEvents="none"
        style={[styles.tile, { backgroundColor: isOnline ? colors.accentSoft : colors.inputBg }]}
      >
        <Icon
          name={KIND_ICON[deviceKind(machine)]}
          size={20}
          color={isOnline ? colors.accent : colors.subtext}
        />
        <View
          style={[
            styles.dot,
            {
              backgroundColor: isOnline ? colors.onlineGreen : colors.offlineGray,
              borderColor: colors.cardBg,
            },
          ]}
        />
      </View>
      <View
        pointerEvents="none"
        style={[
          styles.texts,
          hasButtonsBelow(state) && styles.alone,
          !isOnline && !isOwn && styles.dimmed,
        ]}
      >
        {badges && !narrow ? (
          <View style={styles.title}>
            {title}
            {badges}
          </View>
        ) : (
          title
        )}
        {detail(seen && !narrow ? `${facts} · ${seen}` : facts)}
        {narrow && seen && detail(seen, 2)}
        {narrow && badges}
      </View>
      <RowButtons {...state} canBeWoken={canBeWoken} hands={hands} still={still} />
      {outcomesOf(state).map((outcome) => (
        <Text
          key={outcome.message}
          {...live('status')}
          numberOfLines={2}
          style={[
            styles.details,
            styles.outcome,
            textStartStyle(),
            { color: outcome.status === 'sent' ? colors.onlineGreen : colors.error },
          ]}
        >
          {t(outcome.message)}
        </Text>
      ))}
    </View>
  );
});

function Badges({ inSession, station }: { inSession: boolean; station: boolean }) {
  const t = useTexts();
  const colors = useColors();
  const badge = (icon: IconName, text: string, color: string) => (
    <View style={styles.badge}>
      <Icon name={icon} size={13} color={color} />
      <Text numberOfLines={1} style={[styles.badgeText, { color }]}>
        {text}
      </Text>
    </View>
  );
  return (
    <View style={styles.badges}>
      {inSession && badge('eye', t('devices.beingControlled'), colors.warning)}
      {station && badge('briefcase-outline', t('clientStation.badge'), colors.subtext)}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    alignContent: 'center',
    columnGap: space.md,
    rowGap: ROW.lineGap,
    marginBottom: space.sm,
    // The border takes the last point of it.
    paddingVertical: ROW.padding - 1,
    paddingStart: ROW.padding,
    borderRadius: radius.lg,
    borderWidth: StyleSheet.hairlineWidth,
  },
  press: { borderRadius: radius.lg },
  tile: {
    width: ROW.tile,
    height: ROW.tile,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
  },
  dot: {
    position: 'absolute',
    bottom: -3,
    end: -3,
    width: 13,
    height: 13,
    borderRadius: radius.pill,
    borderWidth: 2,
  },
  texts: { flex: 1, gap: ROW.lineGap },
  alone: { paddingEnd: ROW.padding },
  dimmed: { opacity: 0.8 },
  title: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  name: { flexShrink: 1, fontSize: font.body, lineHeight: ROW.name, fontWeight: '600' },
  details: { fontSize: font.caption, lineHeight: ROW.line },
  outcome: { width: '100%', paddingTop: 2, paddingEnd: ROW.padding },
  badges: { flexDirection: 'row', gap: space.sm },
  badge: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  badgeText: { fontSize: font.micro, lineHeight: ROW.line, fontWeight: '600' },
});
