// One short notice at a time, which goes by itself.
import { useEffect, useState } from 'react';
import { TOAST_MS } from '../rules/notices';

export function useToast(): { toast: string | null; showToast: (text: string) => void } {
  const [shown, setShown] = useState<{ text: string } | null>(null);
  useEffect(() => {
    if (!shown) return;
    const end = setTimeout(() => setShown(null), TOAST_MS);
    return () => clearTimeout(end);
  }, [shown]);
  return { toast: shown?.text ?? null, showToast: (text) => setShown({ text }) };
}
