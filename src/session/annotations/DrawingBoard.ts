// Everything that is drawn on the shared picture, by this viewer and by others. It lives outside of
// React, so that a stroke is as fast as the finger.
import { Store } from '#/common/Store';
import { Timer } from '#/common/Timer';
import type { Finger } from '#/platform/input/finger';
import type { DrawnShape } from '#/platform/picture/drawing';
import { AnnotationStore, type StoredAnnotation } from '#/webrtc/channels/AnnotationStore';
import type { AnnotationMessage } from '#/webrtc/channels/annotations';
import type { RenderedRect } from '../geometry/pictureRect';
import { viewToNorm } from '../geometry/pointMapping';
import type { Viewport } from '../geometry/Viewport';
import { annotationShapes } from './annotationShapes';
import { type AnnotationTool, DrawingPen } from './DrawingPen';

/** How often a fading laser is drawn. */
const FADE_STEP_MS = 30;

type Surroundings = {
  viewerId: string;
  viewport: Pick<Viewport, 'rect' | 'zoom'>;
  /** Sends a drawing to all others. */
  send: (message: AnnotationMessage) => void;
};

export class DrawingBoard {
  readonly isEmpty = new Store(true);
  readonly #kept = new AnnotationStore();
  readonly #pen: DrawingPen;
  readonly #viewport: Surroundings['viewport'];
  readonly #fade = new Timer();
  readonly #listeners = new Set<() => void>();
  /** The one that draws. Others do nothing, until all are gone. */
  #finger: Finger | null = null;
  #isTouched = false;
  #display: number | null = null;
  /** On which display each drawing was made, as far as this viewer could see it: by their IDs. They
   * outlast a connection, since the next one brings the drawings again. */
  readonly #madeOn = new Map<string, number | null>();
  /** Of drawings that don't fade, for as long as the picture keeps its place. */
  #shapes = new WeakMap<StoredAnnotation, DrawnShape[]>();
  #shapesFor = '';

  constructor({ viewerId, viewport, send }: Surroundings) {
    this.#viewport = viewport;
    this.#pen = new DrawingPen({ viewerId, send, show: (message) => this.apply(message) });
  }

  // What shows.

  readonly subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  };

  readonly shapes = (): readonly DrawnShape[] => {
    const { rect } = this.#viewport;
    return rect ? this.#shown().flatMap((kept) => this.#shapesOf(kept, rect)) : [];
  };

  /** Takes the display that the picture shows; null while the remote device has told of none. */
  showDisplay(id: number | null): void {
    if (id === this.#display) return;
    this.#lift();
    this.#display = id;
    this.#changed();
  }

  /** The picture has another place or size. */
  readonly redraw = (): void => {
    for (const listener of this.#listeners) listener();
  };

  readonly apply = (message: AnnotationMessage): void => {
    if (!this.#kept.apply(message)) return;
    const { kind, id } = message;
    if (kind === 'laser' && !this.#fade.isRunning) {
      this.#fade.repeat(FADE_STEP_MS, () => this.#fadeOn());
    }
    if (kind === 'laser' || !this.#madeOn.has(id)) this.#madeOn.set(id, this.#display);
    this.#changed();
  };

  /** Forgets all drawings, on this screen alone. */
  reset(): void {
    this.#lift();
    this.#fade.stop();
    this.#kept.clearAll();
    this.#changed();
  }

  // What the viewer draws.

  choose(tool: AnnotationTool, color: string): void {
    this.#lift();
    this.#pen.tool = tool;
    this.#pen.color = color;
  }

  readonly touch = (fingers: readonly Finger[]): void => {
    const before = this.#finger;
    const now = this.#isTouched ? fingers.find(({ id }) => id === before?.id) : fingers[0];
    this.#isTouched = fingers.length > 0;
    if (!now) this.#lift();
    const { rect, zoom } = this.#viewport;
    if (!now || !rect || (now.x === before?.x && now.y === before.y)) return;
    this.#finger = now;
    const point = viewToNorm(now, rect, zoom.get());
    if (before) this.#pen.move(point);
    else this.#pen.start(point);
  };

  /** Removes what this viewer drew, everywhere. */
  clear(): void {
    this.#lift();
    this.#pen.clear();
  }

  #lift(): void {
    this.#finger = null;
    this.#pen.end();
  }

  /** A drawing points at something on its own display, and at nothing on another one. */
  #shown(): StoredAnnotation[] {
    const here = this.#display;
    return this.#kept.active().filter(({ id }) => (this.#madeOn.get(id) ?? here) === here);
  }

  #shapesOf(kept: StoredAnnotation, rect: RenderedRect): DrawnShape[] {
    if (kept.kind === 'laser') return annotationShapes(kept, rect);
    const { offsetX, offsetY, renderedW, renderedH } = rect;
    const place = [offsetX, offsetY, renderedW, renderedH].join(' ');
    if (place !== this.#shapesFor) this.#shapes = new WeakMap();
    this.#shapesFor = place;
    const shapes = this.#shapes.get(kept) ?? annotationShapes(kept, rect);
    this.#shapes.set(kept, shapes);
    return shapes;
  }

  #fadeOn(): void {
    this.#kept.prune();
    if (!this.#kept.active().some(({ kind }) => kind === 'laser')) this.#fade.stop();
    this.#changed();
  }

  #changed(): void {
    const isEmpty = this.#shown().length === 0;
    if (isEmpty !== this.isEmpty.get()) this.isEmpty.set(isEmpty);
    this.redraw();
  }
}
