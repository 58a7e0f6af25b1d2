// What somebody copies on the remote machine can be pasted on this device.
import { useEffect, useState } from 'react';
import { copyText } from '#/platform/input/clipboard';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';

const NOTICE_MS = 2000;

/** Gives whether a text has just come to this device's clipboard. */
export function useRemoteClipboard(client: BorrowedClient | null): boolean {
  const [received, setReceived] = useState<{ text: string } | null>(null);
  useEffect(() => {
    return client?.onClipboardMessage.listen((text) => {
      void copyText(text).then((isTaken) => {
        if (isTaken) setReceived({ text });
        else console.warn('[Clipboard] Ecriture echouee:', 'refused');
      });
    });
  }, [client]);
  useEffect(() => {
    if (!received) return;
    const end = setTimeout(() => setReceived(null), NOTICE_MS);
    return () => clearTimeout(end);
  }, [received]);
  return received !== null;
}
