// Turns one viewer's mouse and keys into what a phone understands: taps, swipes and typed text.
import type { ScreenSize } from '#/platform/input/RemoteControl';

/** A press that moves less is a tap or a long press. */
const MOVE_THRESHOLD_PX = 16;
const LONG_PRESS_MS = 500;
const SWIPE_MIN_MS = 40;
const SWIPE_MAX_MS = 1500;
export const SCROLL_STEP_PX = 350;
const SCROLL_DURATION_MS = 140;

type Point = { x: number; y: number };

/** Points are pixels of the phone's screen. */
export type HostGesture =
  | ({ type: 'tap' | 'longPress' } & Point)
  | { type: 'swipe'; x1: number; y1: number; x2: number; y2: number; durationMs: number }
  | ({ type: 'scroll'; dx: number; dy: number; durationMs: number } & Point)
  | { type: 'text'; text: string }
  | { type: 'deleteBackward' | 'enter' }
  | { type: 'globalAction'; action: 'back' }
  | { type: 'volume'; action: 'up' | 'down' | 'mute' };

export type HidEvent = {
  kind: string;
  x?: number;
  y?: number;
  button?: string;
  delta?: number;
  key?: string;
  keyCode?: number;
};

/** By Windows virtual-key code. */
const KEYS: Partial<Record<number, HostGesture>> = {
  8: { type: 'deleteBackward' },
  13: { type: 'enter' },
  27: { type: 'globalAction', action: 'back' },
  173: { type: 'volume', action: 'mute' },
  174: { type: 'volume', action: 'down' },
  175: { type: 'volume', action: 'up' },
};

export const clamp = (value: number, least: number, most: number) =>
  Math.max(least, Math.min(most, value));

export class HidGestureTranslator {
  readonly #screen: () => ScreenSize | null;
  #last: Point = { x: 0, y: 0 };
  #down: { at: Point; time: number; button: string | undefined } | null = null;

  constructor(screen: () => ScreenSize | null) {
    this.#screen = screen;
  }

  /** Forgets a press that nobody obeys. */
  letGo(): void {
    this.#down = null;
  }

  handle(event: HidEvent, time = Date.now()): HostGesture | null {
    switch (event.kind) {
      case 'mouse_move':
        this.#follow(event);
        return null;
      case 'mouse_down':
        this.#follow(event);
        this.#down = { at: this.#last, time, button: event.button };
        return null;
      case 'mouse_up':
        return this.#release(event, time);
      case 'mouse_wheel':
        this.#follow(event);
        return event.delta
          ? this.#scroll(event.delta > 0 ? -SCROLL_STEP_PX : SCROLL_STEP_PX)
          : null;
      case 'key_down':
        return keyGesture(event);
      default:
        return null;
    }
  }

  #follow({ x, y }: HidEvent): void {
    if (x !== undefined && y !== undefined) this.#last = { x, y };
  }

  #release(event: HidEvent, time: number): HostGesture | null {
    const down = this.#down;
    if (!down) return null;
    this.#down = null;
    this.#follow(event);
    const from = this.#onScreen(down.at);
    const to = this.#onScreen(this.#last);
    const heldMs = time - down.time;
    if (Math.hypot(to.x - from.x, to.y - from.y) < MOVE_THRESHOLD_PX) {
      const isLong = down.button === 'Right' || heldMs >= LONG_PRESS_MS;
      return { type: isLong ? 'longPress' : 'tap', ...from };
    }
    const durationMs = clamp(heldMs, SWIPE_MIN_MS, SWIPE_MAX_MS);
    return { type: 'swipe', x1: from.x, y1: from.y, x2: to.x, y2: to.y, durationMs };
  }

  #scroll(dy: number): HostGesture {
    const place = this.#onScreen(this.#last);
    return { type: 'scroll', ...place, dx: 0, dy, durationMs: SCROLL_DURATION_MS };
  }

  /** Android refuses a gesture that leaves the screen. */
  #onScreen({ x, y }: Point): Point {
    const { width, height } = this.#screen() ?? { width: Infinity, height: Infinity };
    return { x: clamp(x, 0, width - 1), y: clamp(y, 0, height - 1) };
  }
}

function keyGesture({ key = '', keyCode = 0 }: HidEvent): HostGesture | null {
  if ([...key].length === 1 && key >= ' ') return { type: 'text', text: key };
  return KEYS[keyCode] ?? null;
}
