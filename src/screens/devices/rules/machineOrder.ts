// In which order machines are listed: those online first, then by name.
import type { MachineRecord } from '#/api/machines';
import { deviceDisplayName, deviceLabel } from './machineNames';

export type GroupedMachines = {
  online: readonly MachineRecord[];
  offline: readonly MachineRecord[];
};

// "PC 2" comes before "PC 10"; case and accents make no difference.
const listOrder = new Intl.Collator(undefined, { sensitivity: 'base', numeric: true });
const pickerOrder = new Intl.Collator();

// A phone compares texts slowly, and the list is sorted every few seconds. Each name's place is
// therefore worked out once, and again only when a new name appears.
let places = new Map<string, number>();

function placesOf(names: readonly string[]): Map<string, number> {
  if (names.every((name) => places.has(name))) return places;
  let place = 0;
  let previous: string | undefined;
  places = new Map();
  for (const name of [...new Set(names)].sort(listOrder.compare)) {
    if (previous !== undefined && listOrder.compare(previous, name) !== 0) place += 1;
    places.set(name, place);
    previous = name;
  }
  return places;
}

export function groupAndSortDevices(machines: readonly MachineRecord[]): GroupedMachines {
  const known = placesOf(machines.map(deviceDisplayName));
  const placeOf = (machine: MachineRecord) => known.get(deviceDisplayName(machine)) ?? 0;
  const sorted = [...machines].sort((a, b) => placeOf(a) - placeOf(b));
  return {
    online: sorted.filter(({ isOnline }) => isOnline),
    offline: sorted.filter(({ isOnline }) => !isOnline),
  };
}

export type MachinePickerOption = {
  code: string;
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
      return { code: clientId, label, isOnline, a11yLabel: `${label} · ${state}` };
    });
}
