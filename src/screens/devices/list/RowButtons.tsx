// The end of a machine's row: what a press on it does, and what else can be done.
import { StyleSheet, Text, View } from 'react-native';
import type { MachineRecord } from '#/api/machines';
import { useTexts } from '#/i18n/i18n';
import { Icon } from '#/ui/Icon';
import { font, space, useColors } from '#/ui/theme';
import { RowButton } from '../../shared/RowButton';
import { deviceDisplayName } from '../machineNames';
import type { Stillness } from '../Stillness';
import { canNotifyDevice, canWakeDevice } from './deviceKind';
import { hasButtonsBelow, ROW, type RowState } from './rowShape';

export type MachineHands = {
  connect: (machine: MachineRecord) => void;
  wake: (machine: MachineRecord) => void;
  notify: (machine: MachineRecord) => void;
  /** Null where the history can't be opened. */
  showHistory: ((machine: MachineRecord) => void) | null;
  endStationMode: (machine: MachineRecord) => void;
  remove: (machine: MachineRecord) => void;
};

type RowButtonsProps = RowState & { canBeWoken: boolean; hands: MachineHands; still: Stillness };

export function RowButtons({ canBeWoken, hands, still, ...row }: RowButtonsProps) {
  const t = useTexts();
  const { machine, isOwn, wake, notice } = row;
  const { showHistory } = hands;
  const name = deviceDisplayName(machine);
  const presses = (act: () => void) => still.presses(act, machine.id);
  const state = () => {
    if (isOwn) return <StateText text={t('devices.thisDevice')} />;
    if (machine.isOnline) return <Chevron />;
    if (!canBeWoken || !canWakeDevice(machine)) return <StateText text={t('devices.offline')} />;
    return (
      <RowButton
        about={name}
        icon="flash-outline"
        label={t('devices.wake')}
        text={t(wake?.status === 'sending' ? 'devices.wakeSending' : 'devices.wake')}
        request={wake}
        {...presses(() => hands.wake(machine))}
      />
    );
  };
  return (
    <View
      pointerEvents="box-none"
      style={[
        styles.buttons,
        hasButtonsBelow(row) && styles.below,
        isOwn && machine.clientStation && !showHistory && { paddingEnd: ROW.padding },
      ]}
    >
      {!isOwn && canNotifyDevice(machine) && (
        <RowButton
          about={name}
          icon="notifications-outline"
          label={t('devices.notify')}
          request={notice}
          {...presses(() => hands.notify(machine))}
        />
      )}
      {state()}
      {showHistory && (
        <RowButton
          about={name}
          icon="time-outline"
          label={t('interventions.title')}
          {...presses(() => showHistory(machine))}
        />
      )}
      {machine.clientStation && !isOwn && (
        <RowButton
          about={name}
          icon="briefcase-outline"
          label={t('clientStation.removeMode')}
          {...presses(() => hands.endStationMode(machine))}
        />
      )}
      {!(isOwn && machine.clientStation) && (
        <RowButton
          about={name}
          icon="trash-outline"
          label={t('devices.remove')}
          {...presses(() => hands.remove(machine))}
        />
      )}
    </View>
  );
}

function Chevron() {
  const { subtext } = useColors();
  return (
    <View pointerEvents="none" style={styles.state}>
      <Icon name="chevron-forward" size={18} color={subtext} />
    </View>
  );
}

function StateText({ text }: { text: string }) {
  const { subtext } = useColors();
  return (
    // The row's own name for screen readers says it too.
    <View aria-hidden pointerEvents="none" style={styles.state}>
      <Text style={[styles.stateText, { color: subtext }]}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  // The glyphs keep their distance; what is pressed around them takes the gaps.
  buttons: { flexDirection: 'row', alignItems: 'center', marginStart: -space.sm },
  below: { width: '100%', marginBottom: -space.sm, justifyContent: 'flex-end' },
  state: { paddingStart: space.xs },
  stateText: { fontSize: font.caption },
});
