// The records of the session log, of which there can be ten thousand.
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import type { SessionAuditRecord } from '#/host/audit/sessionAudit';
import { formatDateTime } from '#/i18n/dates';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { LongList } from '#/ui/LongList';
import { Placeholder } from '#/ui/Placeholder';
import { rowTops } from '#/ui/rowsInSight';
import { textStartStyle } from '#/ui/rtl';
import { font, space, useColors } from '#/ui/theme';
import { useListCap } from '../../shared/Section';

/**
 * Line heights at a font scale of 1. The styles below use the same numbers as their `lineHeight`,
 * so the computed heights and the drawn text agree; a number written into just one of the two
 * places would break that.
 */
const LINE = { when: 16, head: 22, detail: 18 } as const;

/** Every height is known before anything is drawn, so an address gets room for a line of its own. */
function blockHeight({ event, email, durSec }: SessionAuditRecord, fontScale: number): number {
  // An opening has one line for how the viewer was admitted and a second if there is an address. A
  // closing has one line if its duration is known, even if that is 0, otherwise none.
  const details = event === 'open' ? (email ? 2 : 1) : Number(durSec !== undefined);
  // Text grows with the font scale, the spacing does not. At scale 1 an opening with an address
  // takes 16 + 22 + 2 × 18 = 74 plus the spacing, a closing without a duration 38 plus the
  // spacing.
  return (LINE.when + LINE.head + details * LINE.detail) * fontScale + 2 * space.sm;
}

export function SessionLog({ records }: { records: readonly SessionAuditRecord[] }) {
  const t = useTexts();
  const { subtext } = useColors();
  // `useWindowDimensions` renders anew when the user changes the system's text size, and the
  // heights follow.
  const { fontScale } = useWindowDimensions();
  const cap = useListCap();
  // The height goes along with the record, because it is used twice: for the tops of the list and
  // for the block that is drawn there. The place in the list serves as key.
  const blocks = records.map((record, place) => ({
    record,
    place,
    height: blockHeight(record, fontScale),
  }));
  return (
    <>
      <Text style={[styles.note, textStartStyle(), { color: subtext }]}>
        {t('sessionLog.localNote')}
      </Text>
      {records.length === 0 ? (
        <Placeholder icon="document-text-outline" text={t('sessionLog.empty')} />
      ) : (
        <LongList
          items={blocks}
          tops={rowTops(blocks.map(({ height }) => height))}
          draw={({ record, place, height }) => (
            <Block key={place} record={record} height={height} />
          )}
          style={cap}
          contentStyle={styles.list}
        />
      )}
    </>
  );
}

/**
 * The height from `blockHeight` is set as a minimum, so a block whose text needs fewer lines still
 * fills its room, with the text centred in it.
 */
function Block({ record, height }: { record: SessionAuditRecord; height: number }) {
  const t = useTexts();
  const colors = useColors();
  const language = useLanguage();
  const isOpening = record.event === 'open';
  const admitted = t(record.attended ? 'sessionLog.attended' : 'sessionLog.unattended');
  // The tests for address and duration must match those in `blockHeight`, or a block gets a line
  // too many or too few. Without a duration this is false, and no detail line is drawn.
  const detail = isOpening
    ? admitted + (record.email ? ` · ${record.email}` : '')
    : record.durSec !== undefined && t('sessionLog.duration', { n: record.durSec });
  const start = textStartStyle();
  return (
    <View accessible style={[styles.block, { minHeight: height, borderTopColor: colors.border }]}>
      <Text style={[styles.when, start, { color: colors.subtext }]}>
        {formatDateTime(record.ts, language)}
      </Text>
      <Text style={[styles.head, start, { color: isOpening ? colors.accent : colors.text }]}>
        {t(isOpening ? 'sessionLog.openEvent' : 'sessionLog.closeEvent')} · {record.viewerId}
      </Text>
      {detail && <Text style={[styles.detail, start, { color: colors.subtext }]}>{detail}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  note: {
    paddingHorizontal: space.xl,
    paddingVertical: space.sm,
    fontSize: font.caption,
    lineHeight: 18,
  },
  list: { paddingHorizontal: space.xl },
  block: { justifyContent: 'center', borderTopWidth: StyleSheet.hairlineWidth },
  when: { fontSize: font.caption, lineHeight: LINE.when },
  head: { fontSize: font.body, lineHeight: LINE.head, fontWeight: '600' },
  detail: { fontSize: font.label, lineHeight: LINE.detail },
});
