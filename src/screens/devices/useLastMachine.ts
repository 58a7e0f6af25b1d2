// The machine that was controlled last, while it can be reached.
import type { MachineRecord } from '#/api/machines';
import { useLastHost } from '#/auth/useLastHost';

type LastMachine = { machine: MachineRecord; name: string };

export function useLastMachine(
  machines: readonly MachineRecord[],
  ownId: string | null,
): LastMachine | null {
  const [{ lastHostId, lastHostName }] = useLastHost();
  if (!lastHostId || lastHostId === ownId) return null;
  const machine = machines.find(({ clientId, isOnline }) => isOnline && clientId === lastHostId);
  return machine ? { machine, name: lastHostName || lastHostId } : null;
}
