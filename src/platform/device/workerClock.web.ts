// A clock that keeps its pace in a hidden tab, where the page's own timers sleep.

/** Calls `tick` again and again, until the function that it gives is called. */
export function startWorkerClock(everyMs: number, tick: () => void): () => void {
  const code = new Blob([`setInterval(() => postMessage(0), ${everyMs})`], {
    type: 'text/javascript',
  });
  const address = URL.createObjectURL(code);
  const worker = new Worker(address);
  worker.onmessage = tick;
  return () => {
    worker.onmessage = null;
    worker.terminate();
    URL.revokeObjectURL(address);
  };
}
