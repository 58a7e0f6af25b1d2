// Puts a text on this device's clipboard, and for a moment says which one, if it got there.
import { useEffect, useState } from 'react';
import { Epoch } from '#/common/Epoch';
import { Timer } from '#/common/Timer';
import { copyText } from '#/platform/input/clipboard';

type Copying<Mark> = {
  /** The mark of what was just copied. */
  copied: Mark | null;
  /** Gives whether the clipboard took the text. */
  copy: (text: string, mark: Mark, options?: { isSecret: boolean }) => Promise<boolean>;
};

/** The mark goes after `shownMs` (null: it stays), and at once when `isShown` no longer holds. */
export function useCopy<Mark>(isShown: boolean, shownMs: number | null = 1500): Copying<Mark> {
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

  const copy: Copying<Mark>['copy'] = async (text, mark, options) => {
    const isLatest = copies.begin();
    const arrived = await copyText(text, options?.isSecret);
    if (!isLatest()) return arrived;
    setCopied(arrived ? mark : null);
    if (shownMs !== null) timer.start(shownMs, () => setCopied(null));
    return arrived;
  };
  return { copied, copy };
}
