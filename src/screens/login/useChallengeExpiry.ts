// Ends a second-factor challenge that was left pending for as long as the service takes its code.
import { useEffect, useEffectEvent } from 'react';

const CHALLENGE_TTL_MS = 300_000;

/** Each new challenge has its full time; null stands for none. */
export function useChallengeExpiry(challenge: string | null, onExpire: () => void): void {
  const expire = useEffectEvent(onExpire);
  useEffect(() => {
    if (!challenge) return;
    const timer = setTimeout(() => expire(), CHALLENGE_TTL_MS);
    return () => clearTimeout(timer);
  }, [challenge]);
}
