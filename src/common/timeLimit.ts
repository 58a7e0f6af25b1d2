// Ends a wait that takes too long: the task's signal is aborted and the wait fails.
export async function withTimeLimit<Result>(
  limitMs: number,
  task: (signal: AbortSignal) => Promise<Result>,
  /** Aborts the task's signal too. */
  caller?: AbortSignal | null,
): Promise<Result> {
  const controller = new AbortController();
  const abort = () => controller.abort();
  if (caller?.aborted) abort();
  caller?.addEventListener('abort', abort);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const tooLate = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(() => {
      abort();
      reject(new Error('TIME_LIMIT'));
    }, limitMs);
  });
  try {
    return await Promise.race([task(controller.signal), tooLate]);
  } finally {
    clearTimeout(timer);
    caller?.removeEventListener('abort', abort);
  }
}

/** Whether a wait failed for its time limit, or for one within it. */
export function tookTooLong(failure: unknown): boolean {
  return failure instanceof Error && failure.message === 'TIME_LIMIT';
}
