// Tells from the fingers on the picture what they mean: a tap, a long press, a one-finger drag, or two
// fingers that move and pinch. It knows nothing of what the gestures do.
import { Timer } from '#/common/Timer';
import type { Finger } from '#/platform/input/finger';
import type { Point } from '../geometry/pictureRect';

/** The longest touch that is a tap. */
const TAP_MS = 250;
/** The rest that makes a long press. */
const LONG_PRESS_MS = 500;
/** A finger that is so far from where it landed by then may have set off slowly, and gets more time. */
const SET_OFF = { distance: 3, extraMs: 250 };
/** How far a finger goes before it drags; until then the touch may still be a tap. */
const DRAG_DISTANCE = 8;
/** By how much two fingers must part to magnify a whole picture, after such a common way: hands that only
 * scroll never keep them quite apart. */
function leastSpread(way: number): number {
  return Math.max(12, Math.min(way, 30), way / 3);
}

export type TwoFingerMove = {
  /** How far the point between the fingers has gone since the last move. */
  travel: Point;
  /** The fingers' distance against that at the gesture's start. */
  scale: number;
  /** The point between the fingers. */
  focus: Point;
  /** Since they were closest, they have parted by more than on a scroll. */
  isSpread: boolean;
};

/** Times are those of the touches themselves, in milliseconds. */
export interface TouchGestureListener {
  /** Begins every touch of one finger; `onTouchUp` ends it, before `onTap` if it was one. */
  onTouchDown(at: number): void;
  /** `isJoined`: the finger is still there, but means something else, since a second one has come. */
  onTouchUp(isJoined: boolean): void;
  onTap(at: number): void;
  /** False leaves the touch open: it may still drag. */
  onLongPress(): boolean;
  onDragStart(): void;
  onDrag(travel: Point): void;
  onTwoFingersStart(): void;
  onTwoFingersMove(move: TwoFingerMove): void;
  onTwoFingersEnd(): void;
}

export type AllowedGestures = 'all' | 'twoFingers' | 'none';

export type Surroundings = {
  hardwareMouse: boolean;
  annotating: boolean;
  toolsOnly: boolean;
};

/** A real mouse does what one finger did, and a pen needs all fingers for itself. */
export function allowedGestures(now: Surroundings): AllowedGestures {
  if (now.annotating || now.toolsOnly) return 'none';
  return now.hardwareMouse ? 'twoFingers' : 'all';
}

type Pair = { focus: Point; distance: number };

type Touch =
  | { kind: 'press' | 'drag'; finger: Finger; since: number; hasSetOff: boolean }
  | { kind: 'two'; ids: [number, number]; focus: Point; start: Pair; gone: number; closest: number }
  /** Fingers that are left over, or that mean nothing by themselves. */
  | { kind: 'idle' };

export class TouchGestures {
  readonly #listener: TouchGestureListener;
  readonly #longPress = new Timer();
  #touch: Touch = { kind: 'idle' };
  #fingersDown = 0;
  #allowed: AllowedGestures = 'all';

  constructor(listener: TouchGestureListener) {
    this.#listener = listener;
  }

  get isTouched(): boolean {
    return this.#fingersDown > 0;
  }

  /** What is no longer allowed ends at once. */
  allow(gestures: AllowedGestures): void {
    this.#allowed = gestures;
    if (gestures === 'none' || (gestures === 'twoFingers' && this.#touch.kind !== 'two')) {
      this.#end();
    }
  }

  /** Takes all fingers that are now on the picture, whenever one comes, moves or goes. */
  update(fingers: readonly Finger[], at = performance.now()): void {
    const [first, second] = fingers;
    const isNewTouch = this.#fingersDown === 0;
    this.#fingersDown = fingers.length;
    if (second && first) this.#twoFingers(fingers, first, second);
    else if (!first) this.#lift(at);
    else if (this.#touch.kind === 'two') this.#end();
    else if (isNewTouch) this.#press(first, at);
    else this.#move(first);
  }

  /** The system took the touch away: it ends, and was no tap. */
  cancel(): void {
    this.#end();
    this.#fingersDown = 0;
  }

  #press(finger: Finger, at: number): void {
    if (this.#allowed !== 'all') return;
    this.#touch = { kind: 'press', finger, since: at, hasSetOff: false };
    const pressLong = () => {
      if (this.#listener.onLongPress()) this.#end();
    };
    this.#longPress.start(LONG_PRESS_MS, () => {
      if (this.#touch.kind === 'press' && this.#touch.hasSetOff) {
        this.#longPress.start(SET_OFF.extraMs, pressLong);
      } else pressLong();
    });
    this.#listener.onTouchDown(at);
  }

  #move(finger: Finger): void {
    const touch = this.#touch;
    if (touch.kind === 'idle' || touch.kind === 'two') return;
    const travel = { x: finger.x - touch.finger.x, y: finger.y - touch.finger.y };
    if (touch.kind === 'drag') {
      this.#touch = { ...touch, finger };
      this.#listener.onDrag(travel);
      return;
    }
    const distance = Math.hypot(travel.x, travel.y);
    if (distance >= DRAG_DISTANCE) {
      this.#longPress.stop();
      this.#touch = { ...touch, kind: 'drag', finger };
      this.#listener.onDragStart();
    } else this.#touch = { ...touch, hasSetOff: distance >= SET_OFF.distance };
  }

  #lift(at: number): void {
    const touch = this.#touch;
    const lasted = touch.kind === 'press' ? at - touch.since : 0;
    // It was given more time to set off, and never did.
    if (lasted >= LONG_PRESS_MS && this.#longPress.isRunning) this.#listener.onLongPress();
    this.#end();
    if (touch.kind === 'press' && lasted <= TAP_MS) this.#listener.onTap(at);
  }

  #twoFingers(fingers: readonly Finger[], first: Finger, second: Finger): void {
    if (this.#allowed === 'none') return;
    const touch = this.#touch;
    if (touch.kind !== 'two') {
      this.#end(true);
      const start = between(first, second);
      const ids: [number, number] = [first.id, second.id];
      this.#touch = {
        kind: 'two',
        ids,
        focus: start.focus,
        start,
        gone: 0,
        closest: start.distance,
      };
      this.#listener.onTwoFingersStart();
      return;
    }
    const [one, other] = touch.ids.map((id) => fingers.find((finger) => finger.id === id));
    if (!one || !other) {
      this.#end();
      return;
    }
    const { focus, distance } = between(one, other);
    const { start } = touch;
    const way = Math.hypot(focus.x - start.focus.x, focus.y - start.focus.y);
    const gone = Math.max(touch.gone, way);
    const closest = Math.min(touch.closest, distance);
    this.#touch = { ...touch, focus, gone, closest };
    this.#listener.onTwoFingersMove({
      travel: { x: focus.x - touch.focus.x, y: focus.y - touch.focus.y },
      scale: distance / start.distance,
      focus,
      isSpread: distance - closest >= leastSpread(gone),
    });
  }

  #end(isJoined = false): void {
    const { kind } = this.#touch;
    this.#longPress.stop();
    this.#touch = { kind: 'idle' };
    if (kind === 'two') this.#listener.onTwoFingersEnd();
    else if (kind !== 'idle') this.#listener.onTouchUp(isJoined);
  }
}

function between(one: Finger, other: Finger): Pair {
  return {
    focus: { x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 },
    // Fingers on the very same spot have no distance to grow from.
    distance: Math.max(1, Math.hypot(one.x - other.x, one.y - other.y)),
  };
}
