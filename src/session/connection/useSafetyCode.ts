// The code by which both ends make sure that nobody stands between them. It belongs to one connection.
import { useEffect, useState } from 'react';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';

/** `connection` numbers the connection that is up; 0 is none. */
export function useSafetyCode(client: BorrowedClient | null, connection: number): string | null {
  const [known, setKnown] = useState<{ connection: number; code: string | null } | null>(null);
  useEffect(() => {
    if (!client || connection === 0) return;
    let isCurrent = true;
    client.getSafetyCode().then(
      (code) => isCurrent && setKnown({ connection, code }),
      () => undefined,
    );
    return () => {
      isCurrent = false;
    };
  }, [client, connection]);
  return known?.connection === connection ? known.code : null;
}
