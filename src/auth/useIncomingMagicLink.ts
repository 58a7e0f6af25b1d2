// Hands over each sign-in link that opens the app, or reaches it while it runs, once.
import { useEffect, useState } from 'react';
import { launchLink, onLink } from '#/platform/device/links';
import { extractAppMagicLinkToken } from './signInLink';

// For the whole run: a link can come as the launch link and again as an event.
const handedOver = new Set<string>();

/** Gives the token that waits to be used, and the way to take it away. */
export function useIncomingMagicLink(): [token: string | null, clear: () => void] {
  const [pending, setPending] = useState<string | null>(null);

  useEffect(() => {
    const offer = (link: string | null) => {
      const token = extractAppMagicLinkToken(link);
      if (!token || handedOver.has(token)) return;
      handedOver.add(token);
      setPending(token);
    };
    // Android may give a running app a new window, and that has a launch link of its own.
    launchLink().then(offer, () => undefined);
    return onLink(offer);
  }, []);

  return [pending, () => setPending(null)];
}
