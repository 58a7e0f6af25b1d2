// All that was done on one machine, newest first: the technicians' interventions and the sessions.
import { StyleSheet, Text, View } from 'react-native';
import { apiGetDevices } from '#/api/machines';
import { useTexts } from '#/i18n/i18n';
import { IconButton } from '#/ui/IconButton';
import { ScreenHeader } from '#/ui/ScreenHeader';
import { font, useColors } from '#/ui/theme';
import { ListPage } from '../../shared/ListPage';
import { useRecordOwners } from '../../shared/recordOwners';
import { useAccountRead } from '../../shared/useAccountRead';
import { useRecords } from '../../shared/useRecords';
import { apiDeleteIntervention } from '../historyApi';
import { InterventionSheet } from './InterventionSheet';
import { formOfIntervention, interventionsOn, NEW_INTERVENTION } from './interventionForm';
import { type InterventionHands, InterventionRow, PastSessionRow } from './TimelineRows';
import { deviceHeading } from './timeline';

type DeviceHistoryScreenProps = {
  /** The screen keeps to this machine: for another one, give it another key. */
  clientId: string;
  onBack: () => void;
};

export function DeviceHistoryScreen({ clientId, onBack }: DeviceHistoryScreenProps) {
  const t = useTexts();
  const { accent, subtext } = useColors();
  const owners = useRecordOwners();
  const machines = useAccountRead(apiGetDevices, []).value;
  const { list, form, open, remove, retry } = useRecords(
    'interventions',
    interventionsOn(clientId),
  );

  const hands: InterventionHands = {
    edit: (intervention) => open(formOfIntervention(intervention)),
    remove: ({ id, title }) =>
      void remove(
        { title },
        (items) => items.filter((item) => item.kind === 'session' || item.id !== id),
        () => apiDeleteIntervention(clientId, id),
      ),
  };

  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('interventions.title')} onBack={onBack}>
        <IconButton
          tinted
          name="add"
          color={accent}
          accessibilityLabel={t('interventions.add')}
          onPress={() => open(NEW_INTERVENTION)}
        />
      </ScreenHeader>
      <ListPage
        above={
          <Text style={[styles.machine, { color: subtext }]}>
            {deviceHeading(machines, clientId)}
          </Text>
        }
        state={list}
        onRetry={retry}
        items={list.items}
        keyOf={({ kind, id }) => `${kind} ${id}`}
        usualHeight={117}
        draw={(item) =>
          item.kind === 'session' ? (
            <PastSessionRow session={item.data} />
          ) : (
            <InterventionRow intervention={item.data} owners={owners} hands={hands} />
          )
        }
        empty={{ icon: 'time-outline', text: 'interventions.empty' }}
      />
      <InterventionSheet form={form} manageable={owners.manageable} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  machine: { fontSize: font.body - 1, fontWeight: '600', textAlign: 'center' },
});
