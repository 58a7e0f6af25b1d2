// The machine that was controlled last, while it can be reached.
import type { MachineRecord } from '#/api/machines';
import { useSettings } from '#/settings/SettingsProvider';

type LastMachine = { machine: MachineRecord; name: string };

export function useLastMachine(
  machines: readonly MachineRecord[],
  ownId: string | null,
): LastMachine | null {
  const { lastHostId, lastHostName } = useSettings().settings;
  if (!lastHostId || lastHostId === ownId) return null;
  const machine = machines.find(({ clientId, isOnline }) => isOnline && clientId === lastHostId);
  return machine ? { machine, name: lastHostName || lastHostId } : null;
}
