// Puts a text on this device's clipboard, and for a moment says which one, if it got there.
import { setStringAsync } from 'expo-clipboard';
import { useEffect, useState } from 'react';
import { Epoch } from '#/common/Epoch';
import { Timer } from '#/common/Timer';

type Copying<Mark> = {
  /** The mark of what was just copied. */
  copied: Mark | null;
  copy: (text: string, mark: Mark) => Promise<void>;
};

/** The mark goes after `shownMs`, and at once when `isShown` no longer holds. */
export function useCopy<Mark>(isShown: boolean, shownMs = 1500): Copying<Mark> {
  const [copied, setCopied] = useState<Mark | null>(null);
  const [{ copies, timer }] = useState(() => ({ copies: new Epoch(), timer: new Timer() }));
  useEffect(() => {
    if (!isShown) return;
    return () => {
      copies.end();
      timer.stop();
      setCopied(null);
    };
  }, [isShown, copies, timer]);

  const copy = async (text: string, mark: Mark) => {
    const isLatest = copies.begin();
    const arrived = await setStringAsync(text).catch(() => false);
    if (!isLatest()) return;
    setCopied(arrived ? mark : null);
    timer.start(shownMs, () => setCopied(null));
  };
  return { copied, copy };
}
