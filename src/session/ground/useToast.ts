// One short notice at a time, which goes by itself.
import { useEffect, useState } from 'react';

const TOAST_MS = 4000;

/** A problem is something that did not happen although the viewer asked for it. */
type ToastKind = 'done' | 'problem';

export type Notice = { text: string; kind: ToastKind };

export type Toasts = {
  toast: Notice | null;
  showToast: (text: string, kind?: ToastKind) => void;
  hideToast: () => void;
};

export function useToast(): Toasts {
  const [toast, setToast] = useState<Notice | null>(null);
  useEffect(() => {
    if (!toast) return;
    const end = setTimeout(() => setToast(null), TOAST_MS);
    return () => clearTimeout(end);
  }, [toast]);
  return {
    toast,
    showToast: (text, kind = 'done') => setToast({ text, kind }),
    hideToast: () => setToast(null),
  };
}
