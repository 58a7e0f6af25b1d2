// The device list's one `SessionOpener`, which always knows what the list knows.
import { useEffect, useState } from 'react';
import { useLastHost } from '#/auth/useLastHost';
import { SessionOpener, type Surroundings } from './SessionOpener';

export function useSessionOpener(around: Surroundings): SessionOpener {
  const [{ lastHostId }] = useLastHost();
  const [opener] = useState(() => new SessionOpener(around, lastHostId));

  useEffect(() => {
    opener.look(around);
  });
  useEffect(() => () => opener.close(), [opener]);

  return opener;
}
