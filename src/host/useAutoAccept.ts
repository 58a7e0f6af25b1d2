// Whether viewers may come in unasked. The switch belongs to whoever turned it: another account that
// signs in on this phone, or the station that it becomes, finds it off.
import { jwtSub } from '#/api/tokenPayload';
import { useAuth } from '#/auth/AuthProvider';
import { useSettings } from '#/settings/SettingsProvider';
import { useStation } from '#/station/stationStore';

function useOwner(): string | null {
  const { accessToken } = useAuth();
  const { load, identity } = useStation();
  if (load === 'present') return identity && `station:${identity.machineId}`;
  const account = accessToken && jwtSub(accessToken);
  return account && `account:${account}`;
}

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
