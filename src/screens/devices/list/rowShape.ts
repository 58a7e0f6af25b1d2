// What a machine's row shows, and so how tall it is: a long list knows where each row lies without
// drawing it.
import type { MachineRecord } from '#/api/machines';
import type { RequestState } from '../useMachineActions';

export const ROW = { name: 20, line: 17, lineGap: 2, tile: 40, buttons: 32, padding: 12 } as const;

export type RowState = {
  machine: MachineRecord;
  /** The machine is this device. */
  isOwn: boolean;
  listWidth: number;
  /** There is no room for everything side by side. */
  narrow: boolean;
  /** Nor for any button at all. */
  tight: boolean;
  /** When a machine was last seen takes two lines here, as it does in some languages. */
  longSeen: boolean;
  wake: RequestState | undefined;
  notice: RequestState | undefined;
};

type Outcome = Exclude<RequestState, { status: 'sending' }>;

/** What became of the requests about a machine. One that is on needs no word of its waking. */
export function outcomesOf({ machine, wake, notice }: RowState): Outcome[] {
  return [machine.isOnline ? undefined : wake, notice].flatMap((request) =>
    request && request.status !== 'sending' ? [request] : [],
  );
}

export function badgesOf({ isOnline, beingControlled, clientStation }: MachineRecord) {
  return { inSession: isOnline && beingControlled, station: clientStation };
}

/** Whether the row says when its machine was last seen. This very device is in its user's hand. */
export function saysWhenSeen({ machine, isOwn }: RowState): boolean {
  return !machine.isOnline && !isOwn && machine.lastSeenAt !== null;
}

/** A client station has more buttons than fit beside its name, an offline machine and this one wider.
 * Only the end of a computer's name may tell it from others, so that it must show whole. */
export function hasButtonsBelow(row: RowState): boolean {
  const { isOwn, listWidth, narrow, tight } = row;
  const { clientStation, isOnline } = row.machine;
  if (tight) return true;
  if (isOwn) return listWidth < 390 && !clientStation;
  return (narrow && clientStation) || (listWidth < 450 && !isOnline);
}

/** The height of a plain machine's row. */
export function leastRowHeight(fontScale: number, tight: boolean): number {
  const texts = (ROW.name + ROW.line) * fontScale + ROW.lineGap;
  const below = tight ? ROW.buttons + ROW.lineGap : 0;
  return Math.max(ROW.tile, texts) + below + 2 * ROW.padding;
}

/** Text grows with the system's font size; the space around it doesn't. */
export function rowHeight(state: RowState, fontScale: number): number {
  const { machine, narrow, longSeen } = state;
  const { inSession, station } = badgesOf(machine);
  const line = ROW.line * fontScale + ROW.lineGap;
  // A narrow row shows below each other what a wide one shows side by side.
  const seenLines = saysWhenSeen(state) ? (longSeen ? 2 : 1) : 0;
  const lines = narrow ? 1 + seenLines + Number(inSession || station) : 1;
  const beside = Math.max(ROW.tile, ROW.name * fontScale + lines * line);
  const below = hasButtonsBelow(state) ? ROW.buttons + ROW.lineGap : 0;
  return Math.ceil(beside + outcomesOf(state).length * line) + below + 2 * ROW.padding;
}
