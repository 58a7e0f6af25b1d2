// A clock that keeps its pace in a hidden tab, where the page's own timers sleep.

/** Ticks only once the page has taken the tick before: on a busy page they would pile up without end. */
const workerCode = (everyMs: number) => `
  let isTaken = true;
  onmessage = () => { isTaken = true; };
  setInterval(() => { if (isTaken) postMessage(0); isTaken = false; }, ${everyMs});
`;

/** Calls `tick` again and again, until the function that it gives is called. */
export function startWorkerClock(everyMs: number, tick: () => void): () => void {
  const address = URL.createObjectURL(new Blob([workerCode(everyMs)], { type: 'text/javascript' }));
  const worker = new Worker(address);
  worker.onmessage = () => {
    worker.postMessage(0);
    tick();
  };
  return () => {
    worker.onmessage = null;
    worker.terminate();
    URL.revokeObjectURL(address);
  };
}
