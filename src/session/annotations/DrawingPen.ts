// Turns a finger on the shared picture into drawings that grow on every screen: each message of a
// stroke carries all of it so far, under the stroke's own ID.
import {
  type AnnotationKind,
  type AnnotationMessage,
  type AnnotationPoint,
  DEFAULT_COLOR,
  MAX_POINTS,
  makeAnnotationId,
} from '#/webrtc/channels/annotations';

export const ANNOTATION_COLORS = [
  DEFAULT_COLOR,
  '#ffcc00',
  '#34c759',
  '#0a84ff',
  '#ffffff',
] as const;

/** The least time between two messages while the finger moves. */
const SEND_SPACING_MS = 45;

export type AnnotationTool = Exclude<AnnotationKind, 'clear'>;

type AnnotationDraft = { id: string; points: AnnotationPoint[] };

type Surroundings = {
  viewerId: string;
  /** Shows a drawing on this screen. */
  show: (message: AnnotationMessage) => void;
  /** Sends it to all others. */
  send: (message: AnnotationMessage) => void;
};

export class DrawingPen {
  tool: AnnotationTool = 'arrow';
  color: string = ANNOTATION_COLORS[0];
  readonly #to: Surroundings;
  /** The stroke under the finger; a laser has none. */
  #draft: AnnotationDraft | null = null;
  /** Where a laser went since its last message. */
  #unsentPoint: AnnotationMessage | null = null;
  #lastSentAt = Number.NEGATIVE_INFINITY;

  constructor(surroundings: Surroundings) {
    this.#to = surroundings;
  }

  start(point: AnnotationPoint): void {
    if (this.tool === 'laser') {
      this.#pointAt(point, true);
      return;
    }
    this.#draft = { id: makeAnnotationId(), points: [point] };
    this.#publish(this.tool, this.#draft);
  }

  move(point: AnnotationPoint): void {
    const isDue = performance.now() - this.#lastSentAt >= SEND_SPACING_MS;
    if (isDue) this.#lastSentAt = performance.now();
    if (this.tool === 'laser') {
      this.#pointAt(point, isDue);
      return;
    }
    this.#continueLongStroke();
    if (!this.#draft) return;
    const { id, points } = this.#draft;
    const kept = this.tool === 'freehand' ? points : points.slice(0, 1);
    this.#draft = { id, points: [...kept, point] };
    if (isDue) this.#publish(this.tool, this.#draft);
    else this.#to.show(this.#buildAnnotationMessage(this.tool, this.#draft));
  }

  /** The last message holds the whole stroke, whatever was left out on the way. */
  end(): void {
    if (this.#unsentPoint) this.#to.send(this.#unsentPoint);
    this.#unsentPoint = null;
    const draft = this.#draft;
    this.#draft = null;
    if (draft) this.#publish(this.tool, draft);
  }

  /** Removes all that this viewer drew. */
  clear(): void {
    this.#publish('clear', { id: makeAnnotationId(), points: [] });
  }

  /** One message holds only so many points: the stroke goes on as another one. */
  #continueLongStroke(): void {
    const { points = [] } = this.#draft ?? {};
    const last = points[MAX_POINTS - 1];
    if (!last) return;
    this.end();
    this.start(last);
  }

  /** A laser is a single point that moves, and fades by itself. */
  #pointAt(point: AnnotationPoint, isDue: boolean): void {
    const drawing = { id: `laser:${this.#to.viewerId}`, points: [point] };
    const message = this.#buildAnnotationMessage('laser', drawing);
    this.#unsentPoint = isDue ? null : message;
    this.#to.show(message);
    if (isDue) this.#to.send(message);
  }

  #publish(kind: AnnotationKind, drawing: AnnotationDraft): void {
    const message = this.#buildAnnotationMessage(kind, drawing);
    this.#to.show(message);
    this.#to.send(message);
  }

  #buildAnnotationMessage(
    kind: AnnotationKind,
    { id, points }: AnnotationDraft,
  ): AnnotationMessage {
    const { color } = this;
    const { viewerId } = this.#to;
    return { type: 'annotation', kind, id, points, color, viewerId, ts: Date.now() };
  }
}
