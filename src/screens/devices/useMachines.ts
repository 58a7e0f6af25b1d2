// The account's machines: loaded when the screen opens, and kept fresh while the app is in front.
import { useEffect, useEffectEvent } from 'react';
import { ApiError } from '#/api/ApiError';
import { apiGetDevices, type MachineRecord } from '#/api/machines';
import { Timer } from '#/common/Timer';
import { isAppActive, onAppActiveChange } from '#/platform/device/appState';
import { useLoadedList, without } from '../shared/useLoadedList';
import { keepUnchanged } from './keepUnchanged';
import { msUntilLocalGraceOver, withoutLocallyEndedBadge } from './localSessionEnd';

const REFRESH_EVERY_MS = 8000;
// The service's word on sessions is asked for a moment after it counts again.
const AFTER_GRACE_MS = 300;

type LoadError = 'devices.errLoad' | 'devices.errLoadServer';

export function useMachines() {
  const { items, load, change, ...list } = useLoadedList<MachineRecord, LoadError>({
    name: 'devices',
    read: async (signal) => withoutLocallyEndedBadge(await apiGetDevices(signal)),
    failure: (error) => (error instanceof ApiError ? 'devices.errLoadServer' : 'devices.errLoad'),
    merge: keepUnchanged,
  });

  const refresh = useEffectEvent(() => void load('quiet'));
  useEffect(() => {
    const everyFew = new Timer();
    const afterGrace = new Timer();
    const keepFresh = () => everyFew.repeat(REFRESH_EVERY_MS, () => refresh());

    const grace = msUntilLocalGraceOver();
    if (grace > 0) afterGrace.start(grace + AFTER_GRACE_MS, () => refresh());
    if (isAppActive()) keepFresh();
    const stopWatching = onAppActiveChange((active) => {
      if (!active) return everyFew.stop();
      refresh();
      keepFresh();
    });
    return () => {
      stopWatching();
      everyFew.stop();
      afterGrace.stop();
    };
  }, []);

  return {
    ...list,
    machines: items,
    retry: () => void load('full'),
    pull: () => void load('pull'),
    refresh: () => load('quiet'),
    /** Takes a machine from the list at once, and brings it back if `act` fails. */
    remove: (machine: MachineRecord, act: () => Promise<void>) =>
      change(without(machine), act, { failure: 'devices.errLoad', load: 'quiet' }),
  };
}
