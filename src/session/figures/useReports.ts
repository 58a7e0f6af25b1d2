// Figures that the remote device sends for as long as it is asked to. Each connection must ask anew, and
// what is no longer told is no longer shown.
import { useEffect, useEffectEvent, useState } from 'react';

/** Devices report every few seconds; one that is silent for longer has stopped. */
const SILENCE_MS = 10_000;

export function useReports<Report>(
  isWanted: boolean,
  subscribe: (on: boolean) => void,
): [latest: Report | null, hear: (report: Report) => void] {
  const [latest, setLatest] = useState<Report | null>(null);

  const ask = useEffectEvent((on: boolean) => subscribe(on));
  useEffect(() => {
    if (!isWanted) return;
    ask(true);
    return () => {
      ask(false);
      setLatest(null);
    };
  }, [isWanted]);

  useEffect(() => {
    if (!latest) return;
    const silence = setTimeout(() => setLatest(null), SILENCE_MS);
    return () => clearTimeout(silence);
  }, [latest]);

  // One may still be on its way when nobody wants it any more.
  return [latest, (report) => isWanted && setLatest(report)];
}
