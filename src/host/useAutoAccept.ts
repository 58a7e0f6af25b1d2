// Whether viewers may come in unasked. The switch belongs to whoever turned it: another account that
// signs in on this phone, or the station that it becomes, finds it off.
import { useOwner } from '#/auth/useOwner';
import { useSettings } from '#/settings/SettingsProvider';

export function useAutoAccept(): [isOn: boolean, turn: (on: boolean) => void] {
  const { settings, updateSettings } = useSettings();
  const owner = useOwner();
  // A switch from before it had an owner could be anybody's.
  const isOn = settings.autoAccept && owner !== null && settings.autoAcceptOwner === owner;
  const turn = (on: boolean) => {
    if (owner !== null) updateSettings({ autoAccept: on, autoAcceptOwner: owner });
  };
  return [isOn, turn];
}
