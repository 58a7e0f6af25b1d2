// The remote device as the user knows it. Once a session with it stands, it is the last connection.
import { useEffect, useEffectEvent } from 'react';
import { useSettings } from '#/settings/SettingsProvider';
import type { SessionRouteParams } from '../ground/SessionRouteParams';
import { hostLabel } from './sessionSituation';

export function useHostLabel(
  { hostId, hostName }: Pick<SessionRouteParams, 'hostId' | 'hostName'>,
  connected: boolean,
): string {
  const { settings, updateSettings } = useSettings();
  const remember = useEffectEvent(() => {
    if (hostName !== undefined) updateSettings({ lastHostId: hostId, lastHostName: hostName });
  });
  useEffect(() => {
    if (connected) remember();
  }, [connected]);
  return hostName || hostLabel(hostId, settings);
}
