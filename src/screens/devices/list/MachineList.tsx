// All machines, those online first.
import { type ReactNode, useLayoutEffect, useState } from 'react';
import { RefreshControl, StyleSheet, useWindowDimensions, View } from 'react-native';
import { accountLife } from '#/api/accountLife';
import type { MachineRecord } from '#/api/machines';
import { useLanguage, useTexts } from '#/i18n/i18n';
import { type ListPlace, LongList } from '#/ui/LongList';
import { rowTops } from '#/ui/rowsInSight';
import { SectionLabel } from '#/ui/SectionLabel';
import { space, useColors } from '#/ui/theme';
import type { Stillness } from '../Stillness';
import type { Requests } from '../useMachineActions';
import { formatLastSeen } from './lastSeen';
import { type ListItem, listItems } from './listItems';
import { MachineRow } from './MachineRow';
import { groupAndSortDevices } from './machineOrder';
import type { MachineHands } from './RowButtons';
import { type RowState, rowHeight, saysWhenSeen } from './rowShape';

const GROUP_HEIGHT = 40;

/** Where an account's list was when its user left it for another screen. */
const places = new WeakMap<AbortSignal, ListPlace>();

type MachineListProps = {
  machines: readonly MachineRecord[];
  ownId: string | null;
  /** When the list came: the times in it are told from there. */
  loadedAt: number;
  wakes: Requests;
  notices: Requests;
  hands: MachineHands;
  still: Stillness;
  listWidth: number;
  /** There is no room for a row's parts side by side. */
  narrow: boolean;
  tight: boolean;
  leastHeight: number;
  refreshing: boolean;
  onRefresh: () => void;
  above: ReactNode;
  below: ReactNode;
};

export function MachineList({
  machines,
  ownId,
  loadedAt,
  wakes,
  notices,
  hands,
  still,
  listWidth,
  narrow,
  tight,
  leastHeight,
  refreshing,
  onRefresh,
  above,
  below,
}: MachineListProps) {
  const t = useTexts();
  const { accent } = useColors();
  const { width, fontScale } = useWindowDimensions();
  // The first row that turns out taller tells of all, so that none moves the list when it is scrolled.
  const look = `${useLanguage()} ${width} ${fontScale}`;
  const [lookOfLongSeen, setLookOfLongSeen] = useState('');
  const onLongSeen = () => setLookOfLongSeen(look);
  const canBeWoken = machines.some(({ isOnline, clientId }) => isOnline && clientId !== ownId);

  const stateOf = (machine: MachineRecord): RowState => ({
    machine,
    isOwn: machine.clientId === ownId,
    listWidth,
    narrow,
    tight,
    longSeen: lookOfLongSeen === look,
    wake: wakes[machine.id],
    notice: notices[machine.id],
  });
  const heightOf = (item: ListItem) =>
    'machine' in item ? rowHeight(stateOf(item.machine), fontScale) + space.sm : GROUP_HEIGHT;

  const draw = (item: ListItem) => {
    if (!('machine' in item)) {
      return (
        <View key={item.key} style={styles.group}>
          <SectionLabel>{`${t(item.title)} (${item.count})`}</SectionLabel>
        </View>
      );
    }
    const { machine } = item;
    const seenAt = saysWhenSeen(stateOf(machine)) ? machine.lastSeenAt : null;
    return (
      <MachineRow
        key={item.key}
        {...stateOf(machine)}
        canBeWoken={canBeWoken}
        seen={seenAt && t('devices.seen', { time: formatLastSeen(seenAt, t, loadedAt) })}
        minHeight={rowHeight(stateOf(machine), fontScale)}
        onLongSeen={onLongSeen}
        hands={hands}
        still={still}
      />
    );
  };

  const items = listItems(groupAndSortDevices(machines));
  const tops = rowTops(items.map(heightOf));
  useLayoutEffect(() => {
    still.placeRows(
      items.map(({ key }) => key),
      tops,
    );
  });

  return (
    <LongList
      items={items}
      tops={tops}
      draw={draw}
      above={above}
      below={below}
      onItemsPlace={(y) => still.place('list', y)}
      opensAt={places.get(accountLife())}
      onPlace={(place) => places.set(accountLife(), place)}
      refreshControl={
        <RefreshControl refreshing={refreshing} onRefresh={onRefresh} colors={[accent]} />
      }
      style={[styles.list, { minHeight: leastHeight }]}
      contentStyle={styles.content}
    />
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  content: { flexGrow: 1, paddingHorizontal: space.lg, paddingBottom: space.lg },
  group: { minHeight: GROUP_HEIGHT, justifyContent: 'flex-end' },
});
