// Brings the token of a sign-in link to the sign-in screen, where one can be used.
import { useEffect, useEffectEvent, useState } from 'react';
import { launchLink, onLink } from '#/platform/device/links';
import { extractAppMagicLinkToken, magicLinkDecision } from './signInLink';
import { isSpentLink } from './spentLink';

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

/** Hands over the sign-in links that open the app, or reach it while it runs: the token that waits to
 * be used, and the way to take it away. */
export function useIncomingMagicLink(): [token: string | null, clear: () => void] {
  const [pending, setPending] = useState<string | null>(null);

  useEffect(() => {
    const offerLaunchLink = async () => {
      const token = extractAppMagicLinkToken(await launchLink());
      // Nobody has tapped a link that Android hands on again, so nobody needs to hear of it.
      if (token && !(await isSpentLink(token))) setPending(token);
    };
    // Android may give a running app a new window, and that has a launch link of its own.
    offerLaunchLink().catch(() => undefined);
    return onLink((link) => {
      const token = extractAppMagicLinkToken(link);
      if (token) setPending(token);
    });
  }, []);

  return [pending, () => setPending(null)];
}
