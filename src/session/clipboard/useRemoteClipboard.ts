// What somebody copies on the remote machine can be pasted on this device.
import { useEffect, useEffectEvent, useState } from 'react';
import { copyText } from '#/platform/input/clipboard';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';

const NOTICE_MS = 2000;

/** Gives whether a text has just come to this device's clipboard. A computer may send one whatever it was
 * told, so that what the viewer has blocked is dropped here. */
export function useRemoteClipboard(client: BorrowedClient | null, isBlocked: boolean): boolean {
  const [received, setReceived] = useState<{ text: string } | null>(null);
  const take = useEffectEvent((text: string) => {
    if (isBlocked) return;
    void copyText(text).then((isTaken) => {
      if (isTaken) setReceived({ text });
      else console.warn('[Clipboard] Ecriture echouee:', 'refused');
    });
  });
  useEffect(() => client?.onClipboardMessage.listen((text) => take(text)), [client]);
  useEffect(() => {
    if (!received) return;
    const end = setTimeout(() => setReceived(null), NOTICE_MS);
    return () => clearTimeout(end);
  }, [received]);
  return received !== null;
}
