// Who came and went during this sharing run, folded away until the user asks.
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { formatDate } from '#/i18n/dates';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { Card } from '#/ui/Card';
import { Icon, type IconName } from '#/ui/Icon';
import { SectionLabel } from '#/ui/SectionLabel';
import { font, space, useColors } from '#/ui/theme';
import {
  formatSessionEventTime,
  type SessionEvent,
  sessionEventLabelKey,
  sessionEventModeKey,
} from '../events/sessionEvents';
import { Words } from '../parts/Words';

function eventIcon(event: SessionEvent): IconName {
  if (event.kind === 'shareModeChanged') {
    return event.shareMode === 'camera' ? 'camera-outline' : 'phone-portrait-outline';
  }
  return event.kind === 'viewerJoined' ? 'log-in-outline' : 'log-out-outline';
}

export function SessionActivity({ events }: { events: readonly SessionEvent[] }) {
  const t = useTexts();
  const colors = useColors();
  const [isOpen, setOpen] = useState(false);
  const label = t(isOpen ? 'sessionEvents.hide' : 'sessionEvents.show');
  return (
    <View>
      <SectionLabel>{t('sessionEvents.sectionTitle')}</SectionLabel>
      <Card style={styles.card}>
        <Pressable
          role="button"
          aria-label={label}
          aria-expanded={isOpen}
          onPress={() => setOpen(!isOpen)}
          style={({ pressed }) => [styles.row, pressed && styles.pressed]}
        >
          <Icon
            name={isOpen ? 'chevron-down' : 'chevron-forward'}
            size={18}
            color={colors.accent}
          />
          <Words kind="title" color={colors.accent}>
            {label}
          </Words>
        </Pressable>
        {isOpen && events.length === 0 && (
          <View style={[styles.row, styles.line, { borderTopColor: colors.border }]}>
            <Words>{t('sessionEvents.empty')}</Words>
          </View>
        )}
        {isOpen &&
          events.map((event, index) => (
            <EventRow key={event.id} event={event} above={events[index - 1]} />
          ))}
      </Card>
    </View>
  );
}

type EventRowProps = { event: SessionEvent; above: SessionEvent | undefined };

function EventRow({ event, above }: EventRowProps) {
  const t = useTexts();
  const colors = useColors();
  const { key, params } = sessionEventLabelKey(event);
  const modeKey = sessionEventModeKey(event);
  const language = useLanguage();
  const day = formatDate(event.at, language);
  const isSameDay = above !== undefined && formatDate(above.at, language) === day;
  const time = formatSessionEventTime(event.at);
  return (
    <View style={[styles.row, styles.line, { borderTopColor: colors.border }]}>
      <Icon name={eventIcon(event)} size={18} color={colors.subtext} />
      <View style={styles.texts}>
        <Words color={colors.text}>{t(key, params)}</Words>
        {modeKey && <Words kind="note">{t(modeKey)}</Words>}
      </View>
      <Text style={[styles.time, { color: colors.subtext }]}>
        {/* A phone may be shared for days, and this list lie open all the while. */}
        {isSameDay ? time : `${day}\n${time}`}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { paddingVertical: 0 },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingVertical: space.md },
  line: { borderTopWidth: StyleSheet.hairlineWidth },
  pressed: { opacity: 0.6 },
  texts: { flex: 1 },
  time: { fontSize: font.caption, fontVariant: ['tabular-nums'] },
});
