// What a machine's row shows, and so how tall it is: a long list knows where each row lies without
// drawing it.
import type { MachineRecord } from '#/api/machines';
import type { RequestState } from '../useMachineActions';

export const ROW = { name: 20, line: 17, lineGap: 2, tile: 40, padding: 12 } as const;

export type RowState = {
  machine: MachineRecord;
  wake: RequestState | undefined;
  notice: RequestState | undefined;
};

export type Outcome = Exclude<RequestState, { status: 'sending' }>;

/** What became of the requests about a machine. One that is on needs no word of its waking. */
export function outcomesOf({ machine, wake, notice }: RowState): Outcome[] {
  return [machine.isOnline ? undefined : wake, notice].flatMap((request) =>
    request && request.status !== 'sending' ? [request] : [],
  );
}

export function badgesOf({ isOnline, beingControlled, clientStation }: MachineRecord) {
  return { inSession: isOnline && beingControlled, station: clientStation };
}

/** Text grows with the system's font size; the space around it doesn't. */
export function rowHeight(state: RowState, narrow: boolean, fontScale: number): number {
  const { machine } = state;
  const { inSession, station } = badgesOf(machine);
  const line = ROW.line * fontScale + ROW.lineGap;
  // A narrow row shows below each other what a wide one shows side by side.
  const isSeen = !machine.isOnline && machine.lastSeenAt !== null;
  const lines = narrow ? 1 + Number(isSeen) + Number(inSession || station) : 1;
  const beside = Math.max(ROW.tile, ROW.name * fontScale + lines * line);
  return Math.ceil(beside + outcomesOf(state).length * line) + 2 * ROW.padding;
}
