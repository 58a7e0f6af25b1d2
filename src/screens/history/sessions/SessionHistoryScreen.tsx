// The account's latest remote sessions: to search, to sort, and to take up again.
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useAuth } from '#/auth/AuthProvider';
import { useTexts } from '#/i18n/i18n';
import type { SessionRouteParams } from '#/session/ground/SessionRouteParams';
import { Card } from '#/ui/Card';
import { IconButton } from '#/ui/IconButton';
import { KeyboardSafeView } from '#/ui/keyboard/KeyboardSafeView';
import { ScreenHeader } from '#/ui/ScreenHeader';
import { Segmented } from '#/ui/Segmented';
import { font, space, useColors } from '#/ui/theme';
import { ListPage } from '../../shared/ListPage';
import { SearchField } from '../../shared/SearchField';
import { useLoadedList } from '../../shared/useLoadedList';
import type { Failure } from '../../shared/useRecords';
import { apiGetSessionHistory, type SessionHistoryEntry } from '../historyApi';
import { formatDuration } from '../historyTexts';
import { SessionRow } from './SessionRow';
import { filterSessions, type SortKey, sortSessions, totalDurationSeconds } from './sessionRules';

type SessionHistoryScreenProps = {
  onBack: () => void;
  onConnect: (params: SessionRouteParams) => void;
};

export function SessionHistoryScreen({ onBack, onConnect }: SessionHistoryScreenProps) {
  const t = useTexts();
  const { accessToken } = useAuth();
  const [search, setSearch] = useState('');
  const [sort, setSort] = useState<SortKey>('date');
  const list = useLoadedList<SessionHistoryEntry, Failure>({
    name: 'history',
    read: apiGetSessionHistory,
    failure: () => ({ error: 'history.loadError' }),
  });
  // Sorted first, so that a search never sorts: on a phone each comparison of names is a native call.
  const sorted = sortSessions(list.items, sort);
  const shown = filterSessions(sorted, search);
  const refresh = () => void list.load('full');
  const reconnect = accessToken
    ? (hostId: string) => onConnect({ hostId, jwtToken: accessToken })
    : null;

  return (
    <KeyboardSafeView style={styles.screen}>
      <ScreenHeader title={t('history.title')} onBack={onBack}>
        <IconButton name="refresh" accessibilityLabel={t('common.refresh')} onPress={refresh} />
      </ScreenHeader>
      <ListPage
        above={
          <>
            <SearchField
              placeholder={t('history.searchPlaceholder')}
              text={search}
              onChange={setSearch}
            />
            <Segmented<SortKey>
              options={[
                { value: 'date', label: t('history.sortDate') },
                { value: 'duration', label: t('history.sortDuration') },
                { value: 'device', label: t('history.sortDevice') },
              ]}
              value={sort}
              onChange={setSort}
            />
          </>
        }
        state={list}
        onRetry={refresh}
        items={shown}
        arrangement={`${sort} ${search ? 'found' : 'all'}`}
        keyOf={({ id }) => id}
        usualHeight={160}
        draw={(session) => <SessionRow session={session} onReconnect={reconnect} />}
        below={<Totals sessions={shown} />}
        empty={{ icon: 'time-outline', text: 'history.empty' }}
      />
    </KeyboardSafeView>
  );
}

function Totals({ sessions }: { sessions: readonly SessionHistoryEntry[] }) {
  const t = useTexts();
  const colors = useColors();
  const cell = (figure: string | number, label: string) => (
    <View accessible style={styles.cell}>
      <Text style={[styles.figure, { color: colors.text }]}>{figure}</Text>
      <Text style={[styles.label, { color: colors.subtext }]}>{label}</Text>
    </View>
  );
  return (
    <Card elevated={false} style={styles.totals}>
      {cell(sessions.length, t('history.footerShown'))}
      <View style={[styles.divider, { backgroundColor: colors.borderStrong }]} />
      {cell(formatDuration(totalDurationSeconds(sessions)), t('history.footerDuration'))}
    </Card>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  totals: { flexDirection: 'row', gap: space.md },
  cell: { flex: 1, alignItems: 'center', gap: 2 },
  divider: { width: StyleSheet.hairlineWidth },
  figure: { fontSize: font.h2, fontWeight: '800' },
  label: { fontSize: font.caption, textAlign: 'center' },
});
