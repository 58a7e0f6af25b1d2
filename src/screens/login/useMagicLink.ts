// Signs in with an e-mailed link that opened the app, even while another request is under way.
import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '#/auth/AuthProvider';
import type { Entry } from './useEntry';

export function useMagicLink(entry: Entry, linkToken: string | null, onTaken: () => void): void {
  const { loginWithMagicLink } = useAuth();
  const take = useEffectEvent((token: string) => {
    onTaken();
    entry.signIn('link', () => loginWithMagicLink(token));
  });
  useEffect(() => {
    if (linkToken) take(linkToken);
  }, [linkToken]);
}
