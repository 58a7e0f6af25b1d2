// The annotations that are on screen. Drawings stay until their viewer clears them; a laser point,
// one a viewer, fades away.
import type { AnnotationMessage } from './annotations';

const LASER_TTL_MS = 1200;
const MAX_PERSISTENT_ANNOTATIONS_PER_VIEWER = 200;
/** Whatever names they come under: a computer may make up as many as it likes. */
const MAX_ANNOTATIONS = 400;
export const PERSISTENT_EXPIRES_AT = Number.MAX_SAFE_INTEGER;

export type StoredAnnotation = AnnotationMessage & { expiresAt: number };

export function annotationOpacity(annotation: StoredAnnotation, now = Date.now()): number {
  const remaining = annotation.expiresAt - now;
  if (remaining <= 0) return 0;
  return annotation.kind === 'laser' ? Math.min(1, remaining / LASER_TTL_MS) : 1;
}

export class AnnotationStore {
  /** In the order in which they were first drawn. */
  readonly #kept = new Map<string, StoredAnnotation>();

  /** True when something on screen changed. */
  apply(message: AnnotationMessage): boolean {
    if (message.kind === 'clear') return this.clearViewer(message.viewerId);
    if (message.kind === 'laser') {
      const expiresAt = message.ts + LASER_TTL_MS;
      this.#kept.set(`laser:${message.viewerId}`, { ...message, expiresAt });
    } else {
      this.#kept.set(message.id, { ...message, expiresAt: PERSISTENT_EXPIRES_AT });
      this.#dropOldest(message.viewerId);
    }
    const [oldest] = this.#kept.keys();
    if (oldest !== undefined && this.#kept.size > MAX_ANNOTATIONS) this.#kept.delete(oldest);
    return true;
  }

  /** Removes what a viewer drew; "*" stands for everyone. */
  clearViewer(viewerId: string): boolean {
    return this.#removeWhere((kept) => viewerId === '*' || kept.viewerId === viewerId);
  }

  removeViewer(viewerId: string): boolean {
    return this.clearViewer(viewerId);
  }

  /** Forgets what has faded. */
  prune(now = Date.now()): boolean {
    return this.#removeWhere(({ expiresAt }) => expiresAt <= now);
  }

  /** What shows at this time, oldest first. */
  active(now = Date.now()): StoredAnnotation[] {
    return [...this.#kept.values()]
      .filter(({ expiresAt }) => expiresAt > now)
      .sort((a, b) => a.ts - b.ts);
  }

  /** The drawings for a viewer who joins late. */
  replaySnapshot(now = Date.now()): AnnotationMessage[] {
    return [...this.#kept.values()]
      .filter(({ kind, expiresAt }) => kind !== 'laser' && expiresAt > now)
      .map(({ expiresAt: _, ...message }) => message);
  }

  clearAll(): void {
    this.#kept.clear();
  }

  #dropOldest(viewerId: string): void {
    const drawings = [...this.#kept].filter(
      ([, kept]) => kept.viewerId === viewerId && kept.kind !== 'laser',
    );
    const excess = Math.max(0, drawings.length - MAX_PERSISTENT_ANNOTATIONS_PER_VIEWER);
    for (const [key] of drawings.slice(0, excess)) this.#kept.delete(key);
  }

  #removeWhere(isGone: (kept: StoredAnnotation) => boolean): boolean {
    const gone = [...this.#kept].filter(([, kept]) => isGone(kept));
    for (const [key] of gone) this.#kept.delete(key);
    return gone.length > 0;
  }
}
