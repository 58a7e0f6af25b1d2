// Tells which keys meet a field that has taken the place of another one in the middle of a word: a prompt
// has come on the remote machine, or one has gone. They are meant for neither.
import { useEffect, useEffectEvent, useRef } from 'react';

/** People who are cut off type on for a moment: until a pause as long as this. */
const PAUSE_MS = 1000;

/** Asked at every key; "last" for one that ends what is typed. */
export type IsStray = (key?: 'last') => boolean;

export function useStrayKeys(
  /** The keys go another way than the viewer chose. */
  isForced: boolean,
  /** Somebody may be about to type on, however long ago the last key was. */
  interrupts: () => boolean,
): IsStray {
  const before = useRef(isForced);
  const typing = useRef({ at: Number.NEGATIVE_INFINITY, isCutOff: false });
  const cutOff = useEffectEvent(() => {
    const now = performance.now();
    const at = interrupts() ? now : typing.current.at;
    typing.current = { at, isCutOff: now - at < PAUSE_MS };
  });
  useEffect(() => {
    if (before.current !== isForced) cutOff();
    before.current = isForced;
  }, [isForced]);

  return (key) => {
    const now = performance.now();
    const isCutOff = typing.current.isCutOff && now - typing.current.at < PAUSE_MS;
    const isEnd = key === 'last' && !isCutOff;
    typing.current = { at: isEnd ? Number.NEGATIVE_INFINITY : now, isCutOff };
    return isCutOff;
  };
}
