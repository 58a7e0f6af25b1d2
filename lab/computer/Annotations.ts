// What viewers draw on the computer's displays: shown there, passed on to the other viewers, and
// told again to whoever joins late.
import { asList, asNumber, asObject, asText, parseJson } from '../../src/common/json.ts';
import type { Display } from './desktop/Display.ts';
import type { Painter } from './desktop/paint.ts';

interface Annotation {
  type: 'annotation';
  kind: string;
  id: string;
  points: { x: number; y: number }[];
  color: string;
  viewerId: string;
  ts: number;
}

const LASER_MS = 1200;

function readAnnotation(message: string, viewerId: string): Annotation | undefined {
  const fields = asObject(parseJson(message));
  const kind = asText(fields?.kind);
  const id = asText(fields?.id);
  if (fields?.type !== 'annotation' || kind === undefined || id === undefined) {
    return undefined;
  }
  const points = (asList(fields.points) ?? []).map((point) => {
    const place = asObject(point);
    return { x: asNumber(place?.x) ?? 0, y: asNumber(place?.y) ?? 0 };
  });
  const color = asText(fields.color) ?? '#ff3b30';
  // Nobody draws in somebody else's name.
  return { type: 'annotation', kind, id, points, color, viewerId, ts: Date.now() };
}

export class Annotations {
  readonly #drawn = new Map<string, Annotation & { displayId: number }>();
  readonly #onChange: () => void;

  constructor(onChange: () => void) {
    this.#onChange = onChange;
  }

  /** Gives the text that the other viewers get, or nothing for what isn't an annotation. */
  take(message: string, viewerId: string, displayId: number): string | undefined {
    const annotation = readAnnotation(message, viewerId);
    if (!annotation) return undefined;
    if (annotation.kind === 'clear') this.#forget(viewerId);
    else if (annotation.kind === 'laser') {
      this.#drawn.set(`laser:${viewerId}`, { ...annotation, displayId });
      setTimeout(this.#onChange, LASER_MS);
    } else this.#drawn.set(annotation.id, { ...annotation, displayId });
    this.#onChange();
    return JSON.stringify(annotation);
  }

  /** Takes a viewer's drawings away; gives the text that tells the others, if there were any. */
  clear(viewerId: string): string | undefined {
    if (!this.#forget(viewerId)) return undefined;
    this.#onChange();
    const id = `left-${viewerId}-${Date.now()}`;
    const clear: Annotation = {
      type: 'annotation',
      kind: 'clear',
      id,
      points: [],
      color: '#ff3b30',
      viewerId,
      ts: Date.now(),
    };
    return JSON.stringify(clear);
  }

  /** The lasting drawings, one message each. */
  replay(): string[] {
    return [...this.#drawn.values()]
      .filter(({ kind }) => kind !== 'laser')
      .map(({ displayId: _, ...annotation }) => JSON.stringify(annotation));
  }

  paint(g: Painter, { id, width, height }: Display): void {
    for (const { displayId, kind, points, color, ts } of this.#drawn.values()) {
      const left = kind === 'laser' ? 1 - (Date.now() - ts) / LASER_MS : 1;
      const places = points.map(({ x, y }) => [x * width, y * height] as const);
      const first = places[0];
      const last = places.at(-1);
      if (displayId !== id || left <= 0 || !first || !last) continue;
      g.save();
      g.globalAlpha = left;
      g.strokeStyle = color;
      g.fillStyle = color;
      g.lineWidth = 5;
      g.lineCap = 'round';
      g.beginPath();
      if (kind === 'laser') {
        g.arc(...last, 10, 0, 2 * Math.PI);
        g.fill();
      } else if (kind === 'circle') {
        const box = [Math.abs(last[0] - first[0]), Math.abs(last[1] - first[1])] as const;
        const corner = [Math.min(first[0], last[0]), Math.min(first[1], last[1])] as const;
        g.roundRect(...corner, ...box, Math.min(...box) / 2);
      } else {
        for (const place of places) g.lineTo(...place);
        if (kind === 'arrow') arrowHead(g, first, last);
      }
      g.stroke();
      g.restore();
    }
  }

  #forget(viewerId: string): boolean {
    const before = this.#drawn.size;
    for (const [key, annotation] of this.#drawn) {
      if (annotation.viewerId === viewerId) this.#drawn.delete(key);
    }
    return this.#drawn.size < before;
  }
}

type Place = readonly [x: number, y: number];

function arrowHead(g: Painter, from: Place, to: Place): void {
  const direction = Math.atan2(to[1] - from[1], to[0] - from[0]);
  for (const side of [-Math.PI / 6, Math.PI / 6]) {
    g.moveTo(...to);
    g.lineTo(to[0] - 26 * Math.cos(direction + side), to[1] - 26 * Math.sin(direction + side));
  }
}
