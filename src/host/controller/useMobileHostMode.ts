// Runs a host controller for as long as the component lives, and gives its state.
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useStation } from '#/station/stationStore';
import type { MobileHostState } from '../ground/hostState';
import { HostController } from './HostController';
import type { GuestHosting, HostSettings } from './hostIdentity';

/** The guest session is read once; the other values are followed. */
export function useMobileHostMode(
  accessToken: string | null,
  autoAccept: boolean,
  guestSession?: GuestHosting,
  imeAutoSwitch = true,
): MobileHostState {
  const stationMode = useStation().load === 'present';
  const [guest] = useState(guestSession);
  const settings = { accessToken, stationMode, guest, autoAccept, imeAutoSwitch };
  const [controller] = useState(() => new HostController(settings));
  return useHostController(controller, settings);
}

/** The same for a controller that was made elsewhere. */
export function useHostController(
  controller: HostController,
  { accessToken, stationMode, guest, autoAccept, imeAutoSwitch }: HostSettings,
): MobileHostState {
  useEffect(() => () => void controller.commands.stop(), [controller]);
  useEffect(
    () => controller.follow({ accessToken, stationMode, guest, autoAccept, imeAutoSwitch }),
    [controller, accessToken, stationMode, guest, autoAccept, imeAutoSwitch],
  );
  const values = useSyncExternalStore(controller.values.subscribe, controller.values.get);
  return { ...values, ...controller.commands };
}
