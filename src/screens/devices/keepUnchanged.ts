// The list is asked for every few seconds and seldom differs. What stays the same stays the same
// object, so that only the rows that changed are drawn again.
import type { MachineRecord } from '#/api/machines';

function isSame(a: MachineRecord, b: MachineRecord): boolean {
  const [before, now] = [Object.values(a), Object.values(b)];
  return before.length === now.length && before.every((value, at) => value === now[at]);
}

export function keepUnchanged(
  before: readonly MachineRecord[],
  now: readonly MachineRecord[],
): readonly MachineRecord[] {
  const known = new Map(before.map((machine) => [machine.id, machine]));
  const kept = now.map((machine) => {
    const old = known.get(machine.id);
    return old && isSame(old, machine) ? old : machine;
  });
  const isUnchanged =
    kept.length === before.length && kept.every((machine, at) => machine === before[at]);
  return isUnchanged ? before : kept;
}
