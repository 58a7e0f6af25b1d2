// Brings the token of a sign-in link to the sign-in screen, where one can be used.
import { useEffect, useEffectEvent, useState } from 'react';
import { magicLinkDecision } from '#/auth/signInLink';
import { useIncomingMagicLink } from '#/auth/useIncomingMagicLink';

export type SignInLink = {
  /** The token that the sign-in screen is to use, or null. */
  token: string | null;
  /** Called by the sign-in screen as it starts to use the token. */
  onTaken: () => void;
};

export function useSignInLink({
  ready,
  authenticated,
  accountMode,
  onLogin,
}: {
  /** False while it is not known yet who is signed in. */
  ready: boolean;
  authenticated: boolean;
  accountMode: boolean;
  onLogin: () => void;
}): SignInLink {
  const [incoming, clearIncoming] = useIncomingMagicLink();
  const [token, setToken] = useState<string | null>(null);

  const handOver = useEffectEvent((arrived: string) => {
    clearIncoming();
    if (magicLinkDecision({ authenticated, accountMode }) === 'ignore') return;
    setToken(arrived);
    onLogin();
  });
  useEffect(() => {
    if (ready && incoming) handOver(incoming);
  }, [ready, incoming]);

  return { token, onTaken: () => setToken(null) };
}
