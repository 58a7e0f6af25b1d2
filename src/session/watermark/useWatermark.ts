// Some organisations want the viewer's name on the remote screen for as long as somebody watches.
import { useEffect, useState } from 'react';
import { apiGetMe } from '#/api/account';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import { tellTwice } from '../ground/tellTwice';

/**
 * The address is null until the account answers, so a session already up first sends null. When
 * the address arrives, React runs the old cleanup, with its bare sendWatermark(), before the
 * effect sends the new value. If the account request fails, it stays null.
 */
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
    const stop = tellTwice(() => client.sendWatermark(identity));
    return () => {
      stop();
      client.sendWatermark();
    };
  }, [client, isUp, identity]);
}
