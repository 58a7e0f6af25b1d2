// Whether viewers may come in unasked. The switch belongs to whoever turned it: another account that
// signs in on this phone, or the station that it becomes, finds it off.
import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '#/auth/AuthProvider';
import { useOwner } from '#/auth/useOwner';
import { useSettings } from '#/settings/SettingsProvider';
import { isClientStationMode } from '#/station/stationStore';

export function useAutoAccept(): [isOn: boolean, turn: (on: boolean) => void] {
  const { settings, updateSettings } = useSettings();
  const owner = useOwner();
  const isOn = settings.autoAccept && owner !== null && settings.autoAcceptOwner === owner;
  const turn = (on: boolean) => {
    if (owner !== null) updateSettings({ autoAccept: on, autoAcceptOwner: owner });
  };
  return [isOn, turn];
}

/** A switch from before it had an owner was for whoever used this phone then. It goes to the station, or to
 * the account whose session is restored; with anybody who signs in before that, it is off. */
export function useEarlierSwitch(): void {
  const { settings, isLoaded, updateSettings } = useSettings();
  const { isRestored } = useAuth();
  const owner = useOwner();
  const isOwnerless = isLoaded && settings.autoAccept && settings.autoAcceptOwner === undefined;
  const bequeathTo = useEffectEvent((heir: string) => {
    const isHeir = isRestored || isClientStationMode();
    updateSettings(isHeir ? { autoAcceptOwner: heir } : { autoAccept: false });
  });
  useEffect(() => {
    if (isOwnerless && owner !== null) bequeathTo(owner);
  }, [isOwnerless, owner]);
}
