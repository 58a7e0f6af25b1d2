// Connects to a machine of the list: by its row, as the last connection, or by its QR code.
import type { MachineRecord } from '#/api/machines';
import { deviceDisplayName } from '../machineNames';
import type { SessionOpener } from './SessionOpener';

export function connectListed(opener: SessionOpener, machine: MachineRecord): void {
  if (machine.clientId === opener.around.ownId) return;
  opener.open({
    hostId: machine.clientId,
    hostName: deviceDisplayName(machine),
    toolsOnly: opener.form.get().toolsOnly,
  });
}
