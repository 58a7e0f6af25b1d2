// This device's own client ID, once it is known: it can't connect to itself.
import { useEffect, useState } from 'react';
import { getStableClientId } from '#/api/clientId';

export function useOwnClientId(): string | null {
  const [ownId, setOwnId] = useState<string | null>(null);
  useEffect(() => {
    getStableClientId().then(setOwnId, () => undefined);
  }, []);
  return ownId;
}
