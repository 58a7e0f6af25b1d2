// What the picker of the connect panel offers: the machines that are online first, then by name.
import type { MachineRecord } from '#/api/machines';
import { deviceLabel } from '../machineNames';

const pickerOrder = new Intl.Collator();

type MachinePickerOption = {
  code: string;
  name: string;
  label: string;
  isOnline: boolean;
  a11yLabel: string;
};

/** The machines that can be chosen to connect to: all but this device. */
export function buildMachinePickerOptions(
  machines: readonly MachineRecord[],
  ownClientId: string | null,
  texts: { online: string; offline: string },
): MachinePickerOption[] {
  return machines
    .filter(({ clientId }) => clientId !== ownClientId)
    .map((machine) => ({ machine, name: deviceLabel(machine) }))
    .sort(
      (a, b) =>
        Number(b.machine.isOnline) - Number(a.machine.isOnline) ||
        pickerOrder.compare(a.name, b.name),
    )
    .map(({ machine: { clientId, isOnline }, name }) => {
      const label = `${name} · ${clientId}`;
      const state = isOnline ? texts.online : texts.offline;
      return { code: clientId, name, label, isOnline, a11yLabel: `${label} · ${state}` };
    });
}
