// The two kinds of row in a machine's history.
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { font, useColors } from '#/ui/theme';
import { Badge, BadgeLine, Detail, RecordRow, RowTile } from '../../shared/RecordRow';
import { RowButton } from '../../shared/RowButton';
import { canManage, type RecordOwners } from '../../shared/recordOwners';
import type { Intervention, SessionHistoryEntry } from '../historyApi';
import { formatDuration, formatSessionRange, formatStart } from '../historyTexts';
import { ViewerLines } from '../ViewerLines';
import { categoryLabel } from './timeline';

export type InterventionHands = {
  edit: (intervention: Intervention) => void;
  remove: (intervention: Intervention) => void;
};

type InterventionRowProps = {
  intervention: Intervention;
  owners: RecordOwners;
  hands: InterventionHands;
};

export const InterventionRow = memo(function InterventionRow({
  intervention,
  owners,
  hands,
}: InterventionRowProps) {
  const t = useTexts();
  const language = useLanguage();
  const { text } = useColors();
  const { title, notes, category, organizationId, startedAt, durationSeconds } = intervention;
  return (
    <RecordRow
      label={title}
      start={<RowTile icon="construct-outline" />}
      buttons={
        canManage(organizationId, owners.manageable) && (
          <>
            <RowButton
              about={title}
              icon="create-outline"
              label={t('interventions.edit')}
              onPress={() => hands.edit(intervention)}
            />
            <RowButton
              about={title}
              icon="trash-outline"
              label={t('interventions.delete')}
              onPress={() => hands.remove(intervention)}
            />
          </>
        )
      }
      head={
        <BadgeLine title={title}>
          <Badge text={t(categoryLabel(category))} />
          {organizationId !== null && (
            <Badge
              icon="people-outline"
              text={owners.names.get(organizationId) ?? t('interventions.sharedBadge')}
            />
          )}
        </BadgeLine>
      }
    >
      {notes ? <Detail style={[styles.notes, { color: text }]}>{notes}</Detail> : null}
      <When time={formatStart(startedAt, language)} seconds={durationSeconds ?? null} />
    </RecordRow>
  );
});

export const PastSessionRow = memo(function PastSessionRow({
  session,
}: {
  session: SessionHistoryEntry;
}) {
  const t = useTexts();
  const language = useLanguage();
  const title = t('interventions.sessionTitle');
  return (
    <RecordRow
      label={title}
      start={<RowTile plain icon="time-outline" />}
      head={
        <BadgeLine title={title}>
          <Badge plain text={t('interventions.sessionBadge')} />
        </BadgeLine>
      }
    >
      <ViewerLines session={session} />
      <When
        time={formatSessionRange(session.startedAt, session.endedAt, language)}
        seconds={session.durationSeconds}
      />
    </RecordRow>
  );
});

function When({ time, seconds }: { time: string; seconds: number | null }) {
  const t = useTexts();
  const length =
    seconds !== null && t('interventions.duration', { value: formatDuration(seconds) });
  return <Detail>{[time, length].filter(Boolean).join(' · ')}</Detail>;
}

const styles = StyleSheet.create({ notes: { fontSize: font.label, lineHeight: 19 } });
