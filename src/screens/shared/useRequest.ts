// A form's calls to the service: one at a time, and one line that says how the last one ended.
import { useRef, useState } from 'react';
import { ApiError } from '#/api/ApiError';
import type { TextKey, TextValues } from '#/i18n/i18n';

export type Outcome = ({ error: TextKey } | { notice: TextKey }) & { values?: TextValues };

export type FormRequest = {
  busy: boolean;
  outcome: Outcome | null;
  tell: (outcome: Outcome | null) => void;
  /** Does nothing while another runs. `failed` gives the error line, if there is to be one. */
  run: (work: () => Promise<void>, failed: (error: unknown) => TextKey | Outcome | null) => void;
};

export function useRequest(): FormRequest {
  const [busy, setBusy] = useState(false);
  const [outcome, tell] = useState<Outcome | null>(null);
  // Two taps can come before the next drawing.
  const isRunning = useRef(false);

  const run: FormRequest['run'] = (work, failed) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    tell(null);
    void work()
      .catch((failure: unknown) => {
        const error = failed(failure);
        tell(typeof error === 'string' ? { error } : error);
      })
      .finally(() => {
        isRunning.current = false;
        setBusy(false);
      });
  };
  return { busy, outcome, tell, run };
}

/** The status with which the service refused what was asked; null when it never judged it. A 401 for a
 * token that could not be renewed says nothing of the password or code that was sent. */
export function refusalStatus(error: unknown): number | null {
  if (!(error instanceof ApiError) || error.renewal === 'transient') return null;
  return error.status;
}

/** Whether a call that failed may have done its work all the same: only its answer was lost. */
export function mayHaveHappened(error: unknown): boolean {
  return !(error instanceof ApiError) || error.status >= 500;
}
