// A signal that is aborted when the component goes, for what must not outlive it.
import { useEffect, useState } from 'react';

export function useLifetime(): AbortSignal {
  const [life] = useState(() => new AbortController());
  useEffect(() => () => life.abort(), [life]);
  return life.signal;
}
