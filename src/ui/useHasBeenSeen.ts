// Whether the caller has been before the user's eyes for long enough to be what they answer: a tap or a
// key that was on its way when it came was meant for something else.
import { useEffect, useState } from 'react';
import { Timer } from '#/common/Timer';
import { isAppActive, onAppActiveChange } from '#/platform/device/appState';
import { KEEPS_TAPS_AWAY_MS } from './wasMeant';

/** What still moves has only begun to be seen. */
export function useHasBeenSeen(isStill = true): boolean {
  const [isSeen, setSeen] = useState(false);
  useEffect(() => {
    const timer = new Timer();
    const follow = (isInFront: boolean) => {
      timer.stop();
      setSeen(false);
      if (isInFront && isStill) timer.start(KEEPS_TAPS_AWAY_MS.asked, () => setSeen(true));
    };
    follow(isAppActive());
    const stopWatching = onAppActiveChange(follow);
    return () => {
      timer.stop();
      stopWatching();
    };
  }, [isStill]);
  return isSeen;
}
