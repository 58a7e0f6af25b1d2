// Runs a host controller for as long as the component lives, and gives its state.
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useStation } from '#/station/stationStore';
import { HostController } from './HostController';
import type { GuestHosting } from './hostIdentity';
import type { MobileHostState } from './hostState';

/** The guest session is read once; the other values are followed. */
export function useMobileHostMode(
  accessToken: string | null,
  autoAccept: boolean,
  guestSession?: GuestHosting,
  imeAutoSwitch = true,
): MobileHostState {
  const stationMode = useStation().load === 'present';
  const [guest] = useState(guestSession);
  const [controller] = useState(
    () => new HostController({ accessToken, stationMode, guest, autoAccept, imeAutoSwitch }),
  );
  useEffect(() => controller.open(), [controller]);
  useEffect(
    () => controller.follow({ accessToken, stationMode, guest, autoAccept, imeAutoSwitch }),
    [controller, accessToken, stationMode, guest, autoAccept, imeAutoSwitch],
  );
  const values = useSyncExternalStore(controller.values.subscribe, controller.values.get);
  return { ...values, ...controller.commands };
}
