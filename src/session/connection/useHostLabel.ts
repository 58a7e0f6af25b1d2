// The remote device as the user knows it. Once a session with it stands, it is the last connection.
import { useEffect, useEffectEvent } from 'react';
import { useLastHost } from '#/auth/useLastHost';
import type { SessionRouteParams } from '../ground/SessionRouteParams';
import { hostLabel } from './sessionSituation';

export function useHostLabel(
  { hostId, hostName }: Pick<SessionRouteParams, 'hostId' | 'hostName'>,
  connected: boolean,
): string {
  const [last, rememberLast] = useLastHost();
  const remember = useEffectEvent(() => {
    if (hostName !== undefined) rememberLast(hostId, hostName);
  });
  useEffect(() => {
    if (connected) remember();
  }, [connected]);
  return hostName || hostLabel(hostId, last);
}
