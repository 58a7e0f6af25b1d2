// The device list's one `SessionOpener`, which always knows what the list knows.
import { useEffect, useState } from 'react';
import { useSettings } from '#/settings/SettingsProvider';
import { SessionOpener, type Surroundings } from './SessionOpener';

export function useSessionOpener(known: Omit<Surroundings, 'updateSettings'>): SessionOpener {
  const { settings, updateSettings } = useSettings();
  const around = { ...known, updateSettings };
  const [opener] = useState(() => new SessionOpener(around, settings.lastHostId ?? ''));

  useEffect(() => {
    opener.look(around);
  });
  useEffect(() => () => opener.close(), [opener]);

  return opener;
}
