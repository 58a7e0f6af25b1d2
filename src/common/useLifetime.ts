// A signal that is aborted when the component goes, for what must not outlive it.
import { useEffect, useState } from 'react';

/** With a `subject`, the signal also ends, and a new one begins, whenever that changes. */
export function useLifetime(subject?: unknown): AbortSignal {
  const [held, hold] = useState(() => ({ subject, life: new AbortController() }));
  if (!Object.is(held.subject, subject)) hold({ subject, life: new AbortController() });
  useEffect(() => () => held.life.abort(), [held]);
  return held.life.signal;
}
