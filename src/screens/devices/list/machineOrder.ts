// In which order machines are listed: those online first, then by name.
import type { MachineRecord } from '#/api/machines';
import { deviceDisplayName } from '../machineNames';

export type GroupedMachines = {
  online: readonly MachineRecord[];
  offline: readonly MachineRecord[];
};

// "PC 2" comes before "PC 10"; case and accents make no difference.
const listOrder = new Intl.Collator(undefined, { sensitivity: 'base', numeric: true });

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
