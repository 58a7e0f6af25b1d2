// What holds for the whole session needn't cover the picture all the time: it is told at first, and for
// a while whenever the viewer acts against it.
import { useEffect, useState } from 'react';
import type { Store } from '#/common/Store';
import { Timer } from '#/common/Timer';

const REMINDER_MS = 8000;

/** Gives whether it is to be told right now. */
export function useReminder(holds: boolean, acts: Store<number>): boolean {
  const [isDue, setDue] = useState(true);
  useEffect(() => {
    if (!holds) return;
    const wait = new Timer();
    const remind = () => {
      setDue(true);
      wait.start(REMINDER_MS, () => setDue(false));
    };
    remind();
    const stopListening = acts.subscribe(remind);
    return () => {
      stopListening();
      wait.stop();
    };
  }, [holds, acts]);
  return holds && isDue;
}
