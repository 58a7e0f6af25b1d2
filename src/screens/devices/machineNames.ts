// What a machine is called.
import type { MachineRecord } from '#/api/machines';

type Named = Pick<MachineRecord, 'name' | 'hostname' | 'clientId'>;

export function deviceLabel({ name, hostname, clientId }: Named): string {
  return name ?? hostname ?? clientId;
}

/** As `deviceLabel`, but a name without a character counts as none, so that there is always one to
 * read. */
export function deviceDisplayName({ name, hostname, clientId }: Named): string {
  return name || hostname || clientId;
}

export function resolveHostLabel(machines: readonly Named[], clientId: string): string {
  const machine = machines.find((candidate) => candidate.clientId === clientId);
  return machine ? deviceLabel(machine) : clientId;
}
