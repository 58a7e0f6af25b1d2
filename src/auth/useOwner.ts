// Whose are the settings that one person's doings leave on this phone? The account's that is signed in, or
// the station's.
import { jwtSub } from '#/api/tokenPayload';
import { useStation } from '#/station/stationStore';
import { useAuth } from './AuthProvider';

export function useOwner(): string | null {
  const { accessToken } = useAuth();
  const { load, identity } = useStation();
  if (load === 'present') return identity && `station:${identity.machineId}`;
  const account = accessToken && jwtSub(accessToken);
  return account && `account:${account}`;
}
