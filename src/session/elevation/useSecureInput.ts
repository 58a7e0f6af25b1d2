// Whether the remote machine asks for something that nobody should read over a shoulder.
import { useEffect } from 'react';
import type { BorrowedClient } from '#/webrtc/BorrowedClient';
import { together } from '#/webrtc/CallbackSlots';
import { useToldState } from '../ground/useToldState';

type SecureInput = {
  /** It shows its secure desktop. */
  secureDesktop: boolean;
  /** The field that takes the keys hides them. */
  inputSecure: boolean;
};

const NOTHING_SECURE: SecureInput = { secureDesktop: false, inputSecure: false };

export function useSecureInput(client: BorrowedClient | null, hidOpen: boolean): SecureInput {
  const [secure, tell] = useToldState(hidOpen, NOTHING_SECURE);
  useEffect(() => {
    if (!client) return;
    return together(
      client.onSecureActive.listen((secureDesktop) => tell((now) => ({ ...now, secureDesktop }))),
      client.onInputSecure.listen((inputSecure) => tell((now) => ({ ...now, inputSecure }))),
    );
  }, [client, tell]);
  return secure;
}
