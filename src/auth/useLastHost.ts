// The device that was reached last. Another account that signs in on this phone hears nothing of it.

import { useSettings } from '#/settings/SettingsProvider';
import type { AppSettings } from '#/settings/settingsRecord';
import { useOwner } from './useOwner';

export type LastHost = Pick<AppSettings, 'lastHostId' | 'lastHostName'>;

export function useLastHost(): [last: LastHost, remember: (id: string, name: string) => void] {
  const { settings, updateSettings } = useSettings();
  const owner = useOwner() ?? undefined;
  const { lastHostId, lastHostName, lastHostOwner } = settings;
  // Before it had an owner, most phones had one user.
  const isOwn = lastHostOwner === undefined || lastHostOwner === owner;
  return [
    isOwn ? { lastHostId, lastHostName } : {},
    (id, name) => updateSettings({ lastHostId: id, lastHostName: name, lastHostOwner: owner }),
  ];
}
