// The list as it is drawn: group headings and machines in one run.
import type { MachineRecord } from '#/api/machines';
import type { GroupedMachines } from './machineOrder';

export type ListItem =
  | { key: string; title: 'devices.groupOnline' | 'devices.groupOffline'; count: number }
  | { key: string; machine: MachineRecord };

export function listItems({ online, offline }: GroupedMachines): ListItem[] {
  const group = (
    title: 'devices.groupOnline' | 'devices.groupOffline',
    machines: GroupedMachines['online'],
  ) =>
    machines.length === 0
      ? []
      : [
          { key: title, title, count: machines.length },
          ...machines.map((machine) => ({ key: machine.id, machine })),
        ];
  return [...group('devices.groupOnline', online), ...group('devices.groupOffline', offline)];
}
