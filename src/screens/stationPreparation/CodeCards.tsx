// A new enrolment code in full, and the list of those that nobody has used yet.
import { StyleSheet, Text, View } from 'react-native';
import { formatTimeOfDay } from '#/i18n/dates';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { buildClientStationQrPayload, normalizeEnrollmentCode } from '#/station/enrollmentCode';
import { Card } from '#/ui/Card';
import { LinkButton } from '#/ui/LinkButton';
import { QrCodeView } from '#/ui/QrCodeView';
import { textStartStyle } from '#/ui/rtl';
import { font, space, useColors } from '#/ui/theme';
import type { ClientStationCode } from './stationCodes';

/** What is no date shows as it came. */
function formatTime(expiresAt: string, language: string): string {
  return formatTimeOfDay(expiresAt, language) || expiresAt;
}

export function NewCodeCard({ made: { code, expiresAt } }: { made: ClientStationCode }) {
  const t = useTexts();
  const colors = useColors();
  const time = formatTime(expiresAt, useLanguage());
  // No station could read a code of another form.
  const scannable = normalizeEnrollmentCode(code);
  return (
    <Card elevated={false} style={styles.card}>
      {scannable && (
        <QrCodeView
          value={buildClientStationQrPayload(scannable)}
          label={t('clientStation.codeLabel')}
        />
      )}
      <Text selectable style={[styles.code, { color: colors.text }]}>
        {code}
      </Text>
      <Text style={[styles.note, styles.once, { color: colors.warning }]}>
        {t('clientStation.codeShownOnce', { time })}
      </Text>
      <Text style={[styles.note, { color: colors.subtext }]}>
        {t('clientStation.stepsAndroid')}
      </Text>
      <Text style={[styles.note, { color: colors.subtext }]}>{t('clientStation.stepsPc')}</Text>
    </Card>
  );
}

type PendingCodesProps = { codes: readonly ClientStationCode[]; onRevoke: (id: string) => void };

export function PendingCodes({ codes, onRevoke }: PendingCodesProps) {
  const t = useTexts();
  const colors = useColors();
  const language = useLanguage();
  return (
    <Card elevated={false} padded={false}>
      {codes.map(({ id, label, expiresAt }, at) => (
        <View
          key={id}
          style={[styles.row, at > 0 && [styles.line, { borderTopColor: colors.border }]]}
        >
          <Text
            numberOfLines={2}
            style={[styles.pending, textStartStyle(), { color: colors.text }]}
          >
            {t('clientStation.pendingCodeLine', {
              label: label ?? t('clientStation.noLabel'),
              time: formatTime(expiresAt, language),
            })}
          </Text>
          <LinkButton danger label={t('clientStation.revoke')} onPress={() => onRevoke(id)} />
        </View>
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: space.md },
  code: {
    fontSize: font.h2 - 2,
    fontWeight: '800',
    fontVariant: ['tabular-nums'],
    letterSpacing: 1.5,
    textAlign: 'center',
  },
  note: { fontSize: font.label, lineHeight: 18, textAlign: 'center' },
  once: { fontWeight: '600' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingStart: space.lg,
    paddingEnd: space.sm,
    paddingVertical: space.xs,
  },
  line: { borderTopWidth: StyleSheet.hairlineWidth },
  pending: { flex: 1, fontSize: font.label, lineHeight: 18 },
});
