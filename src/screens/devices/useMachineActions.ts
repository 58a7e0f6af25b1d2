// What can be done with a machine besides connecting to it: wake it, notify it, remove it, or end
// its client-station mode.
import { useEffect, useState } from 'react';
import {
  apiDeleteDevice,
  apiGetDevices,
  apiNotifyDevice,
  apiWakeDevice,
  type MachineRecord,
  NotifyError,
  WakeError,
} from '#/api/machines';
import { unlistThisDevice } from '#/auth/selfRegistration';
import { withTimeLimit } from '#/common/timeLimit';
import { useLifetime } from '#/common/useLifetime';
import { type TextKey, translate } from '#/i18n/i18n';
import { onAppActiveChange } from '#/platform/device/appState';
import { confirmDialog, showDialog } from '#/ui/dialogs/dialogs';
import { ANSWER_LIMIT_MS } from '../shared/useLoadedList';
import { removeClientStationMode } from '../stationPreparation/stationCodes';
import { deviceDisplayName } from './machineNames';

/** How far a request about one machine has come, and what to say of it. */
export type RequestState =
  { status: 'sending' } | { status: 'sent' | 'error'; message: TextKey; at: number };

/** The requests of one kind, by the machine's ID. */
export type Requests = Readonly<Record<string, RequestState>>;

const WAKE_FAILED = {
  NO_MAC: 'devices.wakeErrNoMac',
  NOT_FOUND: 'devices.wakeErrNotFound',
  UNKNOWN: 'devices.wakeErrGeneric',
} as const;

const NOTIFY_FAILED = {
  NOT_FOUND: 'devices.notifyErrNotFound',
  UNKNOWN: 'devices.notifyErrGeneric',
} as const;

/** By then a computer has started, or won't. */
const OLD_MS = 60_000;

/** Sends requests of one kind. What became of them lasts as long as the list is in sight: it may lie in a
 * pocket until the computer is to be woken again. */
function useRequests(send: (id: string) => Promise<void>, sent: TextKey, failed: FailureText) {
  const [requests, setRequests] = useState<Requests>({});
  useEffect(
    () =>
      onAppActiveChange(() => {
        const isNews = ([, state]: [string, RequestState]) =>
          state.status === 'sending' || Date.now() - state.at < OLD_MS;
        setRequests((now) => Object.fromEntries(Object.entries(now).filter(isNews)));
      }),
    [],
  );
  const run = ({ id }: MachineRecord) => {
    const note = (state: RequestState) => setRequests((now) => ({ ...now, [id]: state }));
    note({ status: 'sending' });
    send(id).then(
      () => note({ status: 'sent', message: sent, at: Date.now() }),
      (error) => note({ status: 'error', message: failed(error), at: Date.now() }),
    );
  };
  return [requests, run] as const;
}

type FailureText = (error: unknown) => TextKey;

const wakeFailure: FailureText = (error) =>
  WAKE_FAILED[error instanceof WakeError ? error.kind : 'UNKNOWN'];
const notifyFailure: FailureText = (error) =>
  NOTIFY_FAILED[error instanceof NotifyError ? error.kind : 'UNKNOWN'];

/** Whether the service says so; only the answer to a removal may have been lost. */
async function isGone({ id }: MachineRecord): Promise<boolean> {
  const left = await withTimeLimit(ANSWER_LIMIT_MS, apiGetDevices).catch(() => null);
  return left !== null && !left.some((machine) => machine.id === id);
}

type MachineListHands = {
  remove: (machine: MachineRecord, act: () => Promise<void>) => Promise<void>;
  refresh: () => Promise<void>;
};

export function useMachineActions(list: MachineListHands, ownId: string | null) {
  const until = useLifetime();
  const [wakes, wake] = useRequests(apiWakeDevice, 'devices.wakeSent', wakeFailure);
  const [notices, notify] = useRequests(apiNotifyDevice, 'devices.notifySent', notifyFailure);

  const tellFailure = (title: string) =>
    showDialog({ title, message: translate('clientStation.errGeneric'), until });

  const remove = async (machine: MachineRecord) => {
    const title = translate('devices.removeTitle');
    const confirmed = await confirmDialog({
      title,
      message: translate('devices.removeMsg', { name: deviceDisplayName(machine) }),
      action: translate('devices.remove'),
      destructive: true,
      until,
    });
    if (!confirmed) return;
    const take = machine.clientId === ownId ? unlistThisDevice : apiDeleteDevice;
    await list.remove(machine, () =>
      take(machine.id).catch(async (error: unknown) => {
        if (await isGone(machine)) return;
        // The list's own banner goes with the load that brings the machine back, before it is read.
        tellFailure(title);
        throw error;
      }),
    );
  };

  const endStationMode = async (machine: MachineRecord) => {
    const title = translate('clientStation.removeMode');
    const confirmed = await confirmDialog({
      title,
      message: translate('clientStation.removeModeConfirmBody', {
        name: deviceDisplayName(machine),
      }),
      action: title,
      destructive: true,
      until,
    });
    if (!confirmed) return;
    await removeClientStationMode(machine.id).catch(() => tellFailure(title));
    await list.refresh();
  };

  return {
    wakes,
    wake,
    notices,
    notify,
    remove: (machine: MachineRecord) => void remove(machine),
    endStationMode: (machine: MachineRecord) => void endStationMode(machine),
  };
}
