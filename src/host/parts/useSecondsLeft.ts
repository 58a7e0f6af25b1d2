// A countdown by the clock, which is right again at once after the app has slept.
import { useEffect, useState } from 'react';
import { Timer } from '#/common/Timer';
import { onAppActiveChange } from '#/platform/device/appState';

/** Seconds and their fraction until `deadline` by this clock, never below 0; anew whenever a whole one has
 * gone. */
export function useSecondsLeft(deadline: number, clock = Date.now): number {
  const [now, setNow] = useState(clock);
  useEffect(() => {
    const timer = new Timer();
    const tick = () => {
      const left = deadline - clock();
      setNow(deadline - left);
      if (left > 0) timer.start(left % 1000 || 1000, tick);
    };
    tick();
    const stopWatching = onAppActiveChange(tick);
    return () => {
      timer.stop();
      stopWatching();
    };
  }, [deadline, clock]);
  return Math.max(0, deadline - now) / 1000;
}
