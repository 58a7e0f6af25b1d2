// Android gives a camera to whoever opened it last, also within one app. A track that had it stays
// "live" without frames, so whoever borrows the camera says when they are done.
const listeners = new Set<() => void>();

export function giveCameraBack(): void {
  for (const listener of [...listeners]) listener();
}

/** Gives the way to stop listening. */
export function onCameraGivenBack(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
