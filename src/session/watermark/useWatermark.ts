// Some organisations want the viewer's name on the remote screen for as long as somebody watches.
import { useEffect, useState } from 'react';
import { apiGetMe } from '#/api/account';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';

/** A host that has only just let somebody in may not draw yet. */
const REPEAT_MS = 800;

export function useWatermark(client: BorrowedClient | null, isUp: boolean): void {
  const [identity, setIdentity] = useState<string | null>(null);

  useEffect(() => {
    let closed = false;
    apiGetMe().then(
      ({ email, watermarkRequired }) => {
        if (!closed && watermarkRequired) setIdentity(email);
      },
      () => undefined,
    );
    return () => {
      closed = true;
    };
  }, []);

  useEffect(() => {
    if (!client || !isUp) return;
    client.sendWatermark(identity);
    const again = setTimeout(() => client.sendWatermark(identity), REPEAT_MS);
    return () => {
      clearTimeout(again);
      client.sendWatermark();
    };
  }, [client, isUp, identity]);
}
