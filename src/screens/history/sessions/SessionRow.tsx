// One past session, with the way back to its machine.
import { memo } from 'react';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { IconButton } from '#/ui/IconButton';
import { useColors } from '#/ui/theme';
import { Badge, BadgeLine, Detail, RecordRow, RowTile } from '../../shared/RecordRow';
import type { SessionHistoryEntry } from '../historyApi';
import { formatDuration, formatMachineId, formatSessionRange } from '../historyTexts';
import { ViewerLines } from '../ViewerLines';
import { endReasonKey } from './sessionRules';

type SessionRowProps = {
  session: SessionHistoryEntry;
  /** Null while nobody could be let in. */
  onReconnect: ((clientId: string) => void) | null;
};

export const SessionRow = memo(function SessionRow({ session, onReconnect }: SessionRowProps) {
  const t = useTexts();
  const language = useLanguage();
  const { accent, placeholder } = useColors();
  const id = formatMachineId(session.machineClientId);
  const title = session.machineName ?? id;
  const reason = endReasonKey(session.reason);
  return (
    <RecordRow
      label={title}
      start={<RowTile icon="desktop-outline" />}
      buttons={
        <IconButton
          name="arrow-forward"
          size={20}
          color={onReconnect ? accent : placeholder}
          accessibilityLabel={t('history.reconnect')}
          about={title}
          onPress={() => onReconnect?.(session.machineClientId)}
        />
      }
      head={<BadgeLine title={title} />}
    >
      <Detail numberOfLines={2}>
        {`${id} · ${formatSessionRange(session.startedAt, session.endedAt, language)}`}
      </Detail>
      <ViewerLines session={session} />
      <BadgeLine>
        <Badge
          icon="time-outline"
          text={`${t('history.duration')} · ${formatDuration(session.durationSeconds)}`}
        />
        {reason && <Badge plain text={t(reason)} />}
      </BadgeLine>
    </RecordRow>
  );
});
