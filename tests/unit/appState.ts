// In place of the way to know whether the app is in front: it is, until a test tells otherwise.
const listeners = new Set<(active: boolean) => void>();
let isActive = true;

export const isAppActive = () => isActive;

export function onAppActiveChange(listener: (active: boolean) => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function setAppActive(active: boolean): void {
  isActive = active;
  for (const listener of [...listeners]) listener(active);
}
