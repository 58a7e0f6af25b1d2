// A host that has only just let somebody in may miss, or not yet act on, what comes as the control
// channel opens.
const REPEAT_MS = 800;

/** Tells it now and once more in a moment; gives the way to leave the second time out. */
export function tellTwice(tell: () => void): () => void {
  tell();
  const again = setTimeout(tell, REPEAT_MS);
  return () => clearTimeout(again);
}
