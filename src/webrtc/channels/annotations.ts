// What viewers draw on the shared screen, as it travels on the "annot" channel.
import { asList, asNumber, asObject, asText } from '#/common/json';

/** Of a drawing that names no colour, or none that can be shown. */
export const DEFAULT_COLOR = '#ff3b30';
export const MAX_POINTS = 512;
const MAX_ID_LENGTH = 128;

const KINDS = ['arrow', 'circle', 'freehand', 'laser', 'clear'] as const;
export type AnnotationKind = (typeof KINDS)[number];

/** A place on the shared screen, as fractions of its width and height from the top left corner. */
export type AnnotationPoint = { x: number; y: number };

export type AnnotationMessage = {
  type: 'annotation';
  kind: AnnotationKind;
  id: string;
  points: AnnotationPoint[];
  color: string;
  /** Who drew it. */
  viewerId: string;
  /** When it was drawn. */
  ts: number;
};

/** An arrived annotation, or null. A laser fades by the clock of the device that shows it, so it
 * counts from its arrival: two devices' clocks rarely agree to the second. */
export function parseAnnotationMessage(value: unknown, now = Date.now()): AnnotationMessage | null {
  const message = asObject(value);
  const kind = KINDS.find((known) => known === message?.kind);
  const id = asId(message?.id);
  const viewerId = asId(message?.viewerId);
  if (message?.type !== 'annotation' || !kind || !id || !viewerId) return null;
  return {
    type: 'annotation',
    kind,
    id,
    points: readPoints(message.points),
    color: isValidAnnotationColor(message.color) ? message.color : DEFAULT_COLOR,
    viewerId,
    ts: kind === 'laser' ? now : (asNumber(message.ts) ?? now),
  };
}

function asId(value: unknown): string | undefined {
  const id = asText(value);
  return id && id.length <= MAX_ID_LENGTH ? id : undefined;
}

function readPoints(value: unknown): AnnotationPoint[] {
  const points: AnnotationPoint[] = [];
  for (const entry of asList(value) ?? []) {
    const point = asObject(entry);
    if (point) points.push({ x: clamp01(point.x), y: clamp01(point.y) });
    if (points.length === MAX_POINTS) break;
  }
  return points;
}

export function clamp01(value: unknown): number {
  return Math.min(1, Math.max(0, asNumber(value) ?? 0));
}

function isValidAnnotationColor(value: unknown): value is string {
  return typeof value === 'string' && /^#(?:[\da-f]{3}|[\da-f]{6})$/i.test(value);
}

export function serializeAnnotation(message: AnnotationMessage): string {
  return JSON.stringify(message);
}

let idsMade = 0;

export function makeAnnotationId(): string {
  idsMade = (idsMade + 1) & 0xffffff;
  const chance = Math.random().toString(36).slice(2, 8);
  return [Date.now().toString(36), idsMade.toString(36), chance].join('-');
}
