// Figures that the remote device sends for as long as it is asked to, as often as it likes. Each
// connection must ask anew, and the last figures go with it.
import { useEffect, useEffectEvent, useState } from 'react';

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

  // One may still be on its way when nobody wants it any more.
  return [latest, (report) => isWanted && setLatest(report)];
}
