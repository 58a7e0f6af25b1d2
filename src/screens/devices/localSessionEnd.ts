// The service takes a few seconds to learn that this device has left a session. Until then its "in
// session" would be wrong, and the list doesn't show it.
import type { MachineRecord } from '#/api/machines';

const LOCAL_END_GRACE_MS = 6000;

/** When this device left its session with a machine, by the machine's client ID. */
const ends = new Map<string, number>();

function graceLeft(clientId: string, now: number): number {
  const end = ends.get(clientId);
  if (end === undefined) return 0;
  const left = LOCAL_END_GRACE_MS - (now - end);
  if (left > 0) return left;
  ends.delete(clientId);
  return 0;
}

export function markLocalSessionEnded(clientId: string, now: number = Date.now()): void {
  ends.set(clientId, now);
}

export function withoutLocallyEndedBadge(
  machines: readonly MachineRecord[],
  now: number = Date.now(),
): MachineRecord[] {
  return machines.map((machine) =>
    machine.beingControlled && graceLeft(machine.clientId, now) > 0
      ? { ...machine, beingControlled: false }
      : machine,
  );
}

/** Milliseconds until the service's word counts again for every machine. */
export function msUntilLocalGraceOver(now: number = Date.now()): number {
  return Math.max(0, ...[...ends.keys()].map((clientId) => graceLeft(clientId, now)));
}
