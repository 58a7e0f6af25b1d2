// Counts down the minutes for which an account is locked.
import { useEffect, useEffectEvent, useState } from 'react';

const MINUTE_MS = 60_000;
const LOOK_MS = 15_000;

/** The whole minutes until a deadline, the last one counted in full. */
export function minutesLeft(deadline: number, now: number): number {
  return Math.max(0, Math.ceil((deadline - now) / MINUTE_MS));
}

type LockoutCountdown = {
  /** Null while nothing is locked. */
  minutes: number | null;
  start: (minutes: number) => void;
  /** Forgets the lock without calling `onEnd`. */
  clear: () => void;
};

export function useLockoutCountdown(onEnd: () => void): LockoutCountdown {
  const [lock, setLock] = useState<{ deadline: number; minutes: number } | null>(null);
  const deadline = lock?.deadline ?? null;
  const end = useEffectEvent(onEnd);

  useEffect(() => {
    if (deadline === null) return;
    const look = () => {
      const minutes = minutesLeft(deadline, Date.now());
      setLock(minutes > 0 ? { deadline, minutes } : null);
      if (minutes === 0) end();
    };
    look();
    const timer = setInterval(look, LOOK_MS);
    return () => clearInterval(timer);
  }, [deadline]);

  return {
    minutes: lock?.minutes || null,
    start: (minutes) => {
      const now = Date.now();
      const until = now + minutes * MINUTE_MS;
      setLock({ deadline: until, minutes: minutesLeft(until, now) });
    },
    clear: () => setLock(null),
  };
}
