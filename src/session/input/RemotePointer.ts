// The remote machine's pointer, as the viewer's fingers or a real mouse drive it. Fingers work like a
// trackpad: they move the pointer by their own travel, and taps click where the pointer is. A real
// mouse points at the picture itself.
import { Store } from '#/common/Store';
import { Timer } from '#/common/Timer';
import type { HardwareMouseEvent } from '#/platform/input/hardwareEvents';
import type { AppSettings } from '#/settings/settingsRecord';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import type { FrameSize, Point } from '../geometry/pictureRect';
import {
  clampToPicture,
  hostToViewPoint,
  viewPointToHost,
  viewTravelToHost,
} from '../geometry/pointMapping';
import type { Viewport } from '../geometry/Viewport';
import {
  isZoomed,
  NO_ZOOM,
  pinchDeadband,
  snapPinchScale,
  type ZoomState,
  zoomAround,
} from '../geometry/zoom';
import {
  DRAG_HOLD_DELAY_MS,
  type DragHoldAction,
  type DragHoldEvent,
  dragHoldStep,
  INITIAL_DRAG_HOLD_STATE,
  longPressAllowed,
} from './dragHold';
import { Pacer } from './Pacer';
import type { TouchGestureListener, TwoFingerMove } from './TouchGestures';
import { wheelDeltaFromDy, wheelToDelta } from './wheel';

/** So far goes the first of two fingers before the second lands. */
const ALONE_DISTANCE = 8;
/** The least time between two messages that move the pointer. */
const MOVE_SPACING_MS = 16;
/** The same for the wheel. */
const WHEEL_THROTTLE_MS = 33;

export type PointerSettings = Pick<
  AppSettings,
  'dragMode' | 'cursorSensitivity' | 'scrollSensitivity'
>;

type Surroundings = {
  viewport: Viewport;
  send: (input: HidInput) => void;
  /** Lets the phone answer a press that the finger cannot feel. */
  vibrate: () => void;
  /** Asked at every step, so that a change applies at once. */
  settings: () => PointerSettings;
  /** Whether the remote device is touched, not clicked. */
  isPhone: () => boolean;
};

export class RemotePointer implements TouchGestureListener {
  readonly #viewport: Viewport;
  readonly #send: (input: HidInput) => void;
  readonly #vibrate: () => void;
  readonly #settings: () => PointerSettings;
  readonly #isPhone: () => boolean;

  /** Where it shows on the picture's area. Whoever draws it moves a layer so. */
  readonly spot = new Store<ZoomState>(NO_ZOOM);
  /** The remote screen on which it is. */
  #frame: FrameSize | null = null;
  #travel: Point = { x: 0, y: 0 };
  readonly #moves = new Pacer(MOVE_SPACING_MS, () => this.#moveByTravel());

  #hold = INITIAL_DRAG_HOLD_STATE;
  readonly #holdTimer = new Timer();
  /** The button is down for the whole of a drag, once it is sure that one finger drags. */
  #dragButton: 'up' | 'awaited' | 'down' = 'up';
  /** Where a finger pressed the button that it still holds. */
  #pressedAt: Point | null = null;
  readonly #mouseButtons = new Set<string>();

  #pinchScale = 1;
  #pinchEngaged = false;
  /** Fingers move the picture itself, until they lift. */
  #panning = false;
  #wheelRest = 0;
  readonly #turns = new Pacer(WHEEL_THROTTLE_MS, () => this.#turnWheel());

  constructor({ viewport, send, vibrate, settings, isPhone }: Surroundings) {
    this.#viewport = viewport;
    this.#send = send;
    this.#vibrate = vibrate;
    this.#settings = settings;
    this.#isPhone = isPhone;
    viewport.onMove(() => this.#keepInSight());
    this.#keepInSight();
  }

  onTouchDown(ts: number): void {
    this.#stepHold({ type: 'touchDown', ts });
  }

  onTouchUp(isJoined: boolean): void {
    if (this.#dragButton === 'awaited' && !isJoined) this.#startDrag();
    this.#moves.finish();
    this.#endDrag();
    this.#stepHold({ type: 'touchUp' });
  }

  onTap(ts: number): void {
    if (this.#stepHold({ type: 'tapEnd', ts }) === 'skipClick' || !this.#place) return;
    // Without a pointer nothing is pressed that the viewer could feel.
    if (this.#viewport.showsPointer) this.#vibrate();
    this.#click('Left');
  }

  onLongPress(): boolean {
    if (!longPressAllowed(this.#hold) || this.#isPhoto) return false;
    if (this.#place) this.#click('Right');
    return true;
  }

  onDragStart(): void {
    this.#stepHold({ type: 'panActivated' });
    // Decided once: a weak line hides the pointer for a moment, and nobody drops a window for that.
    this.#panning = this.#isPhoto;
    const drags = this.#settings().dragMode === 'drag' && !this.#panning;
    if (drags && this.#place) this.#dragButton = 'awaited';
  }

  onDrag({ x, y }: Point): void {
    if (this.#panning) {
      const { scale, tx, ty } = this.#viewport.zoom.get();
      this.#viewport.applyZoom({ scale, tx: tx + x, ty: ty + y });
      return;
    }
    this.#travel = { x: this.#travel.x + x, y: this.#travel.y + y };
    if (this.#dragButton !== 'awaited') this.#moves.ask();
    else if (Math.hypot(this.#travel.x, this.#travel.y) >= ALONE_DISTANCE) this.#startDrag();
  }

  onTwoFingersStart(): void {
    this.#viewport.hold(true);
    this.#pinchScale = 1;
    this.#pinchEngaged = false;
    this.#panning = isZoomed(this.#viewport.zoom.get());
    this.#wheelRest = 0;
  }

  onTwoFingersMove({ travel, scale, focus, isSpread }: TwoFingerMove): void {
    const zoom = this.#viewport.zoom.get();
    const growth = scale / this.#pinchScale;
    this.#pinchScale = scale;
    // A magnified picture may grow while it moves. A whole one waits for a plain spread, also when a pinch has
    // just made it whole: hardly magnified, it would look the same, and no longer scroll.
    const mayGrow = isZoomed(zoom) || isSpread;
    this.#pinchEngaged = mayGrow && (this.#pinchEngaged || pinchDeadband(scale) === 'engage');
    if (this.#pinchEngaged && isZoomed(zoom) && !this.#panning) {
      // From now on the picture moves, and nothing scrolls until the fingers lift.
      this.#panning = true;
      this.#wheelRest = 0;
    }
    const moved = this.#panning
      ? { ...zoom, tx: zoom.tx + travel.x, ty: zoom.ty + travel.y }
      : zoom;
    this.#viewport.applyZoom(this.#pinchEngaged ? zoomAround(moved, growth, focus) : moved);
    if (this.#panning) return;
    this.#wheelRest += travel.y;
    this.#turns.ask();
  }

  onTwoFingersEnd(): void {
    this.#turns.finish();
    const { scale } = this.#viewport.zoom.get();
    if (snapPinchScale(scale) !== scale) this.#viewport.resetZoom();
    this.#viewport.hold(false);
    this.#keepInSight(true);
  }

  onMouse(event: HardwareMouseEvent): void {
    switch (event.type) {
      case 'move': {
        const { rect, zoom } = this.#viewport;
        if (rect) this.#moveTo(viewPointToHost(event, rect, zoom.get()));
        break;
      }
      case 'button':
        if (event.pressed) {
          this.#mouseButtons.add(event.button);
          this.#press(event.button);
        } else {
          this.#mouseButtons.delete(event.button);
          this.#send({ kind: 'mouse_up', button: event.button });
        }
        break;
      case 'wheel': {
        const delta = wheelToDelta(event.scroll);
        if (delta) this.#send({ kind: 'mouse_wheel', delta });
      }
    }
  }

  /** Lets go of what a finger holds: a mouse takes over, or the viewer leaves. */
  release(): void {
    this.#endDrag();
    this.#stepHold({ type: 'touchUp' });
    this.#hold = INITIAL_DRAG_HOLD_STATE;
  }

  /** Lets go of the buttons of a mouse that will not tell of their release. */
  releaseMouse(): void {
    for (const button of this.#mouseButtons) this.#send({ kind: 'mouse_up', button });
    this.#mouseButtons.clear();
  }

  get #place(): Point | null {
    return this.#viewport.pointer;
  }

  /** Where no pointer shows, one finger moves what is magnified, as on any photo. */
  get #isPhoto(): boolean {
    return !this.#viewport.showsPointer && isZoomed(this.#viewport.zoom.get());
  }

  #stepHold(event: DragHoldEvent): DragHoldAction {
    const isTap = event.type === 'tapEnd' || event.type === 'touchDown';
    if (isTap && (this.#settings().dragMode === 'drag' || this.#isPhoto)) {
      this.#hold = INITIAL_DRAG_HOLD_STATE;
      return 'none';
    }
    const { state, action } = dragHoldStep(this.#hold, event);
    this.#hold = state;
    if (action === 'armTimer') {
      this.#holdTimer.start(DRAG_HOLD_DELAY_MS, () => this.#stepHold({ type: 'holdElapsed' }));
    } else if (action === 'cancelTimer') {
      this.#holdTimer.stop();
    } else if (action === 'mouseDown' && this.#place) {
      this.#takeHold();
      this.#vibrate();
    } else if (action === 'mouseUp') {
      this.#letGo();
    }
    return action;
  }

  #startDrag(): void {
    this.#takeHold();
    this.#dragButton = 'down';
    this.#moves.ask();
  }

  #endDrag(): void {
    if (this.#dragButton === 'down') this.#letGo();
    if (this.#dragButton === 'awaited') this.#travel = { x: 0, y: 0 };
    this.#dragButton = 'up';
  }

  #takeHold(): void {
    this.#pressedAt = this.#place;
    this.#press('Left');
  }

  /** A mouse stays where it has dragged something to. A finger swipes again from where it began. */
  #letGo(): void {
    this.#send({ kind: 'mouse_up', button: 'Left' });
    if (this.#pressedAt && this.#isPhone()) this.#viewport.followCursor(this.#pressedAt);
    this.#pressedAt = null;
  }

  #moveByTravel(): void {
    const { rect, zoom } = this.#viewport;
    const place = this.#place;
    const factor = this.#settings().cursorSensitivity || 1;
    const travel = rect && viewTravelToHost(this.#travel, rect, zoom.get());
    this.#travel = { x: 0, y: 0 };
    if (!place || !travel) return;
    const wish = { x: place.x + travel.x * factor, y: place.y + travel.y * factor };
    this.#moveTo(clampToPicture(wish, rect));
  }

  #moveTo(place: Point): void {
    this.#sendPlace(place);
    this.#viewport.followCursor(place);
  }

  /** What presses must be seen. The pointer starts in the middle, stays on a screen that becomes smaller,
   * and comes along when two fingers have moved the picture away. */
  #keepInSight(wasPictureMoved = false): void {
    const { rect, zoom } = this.#viewport;
    if (!rect) return;
    const { w, h } = rect.frame;
    const old = this.#frame ?? rect.frame;
    const last = this.#place ?? { x: Math.round(w / 2), y: Math.round(h / 2) };
    // On a phone that was turned, what has become an edge may be its Home button.
    const isTurned = this.#isPhone() && (old.w !== w || old.h !== h);
    const along = ({ x, y }: Point) =>
      isTurned ? { x: (x / old.w) * w, y: (y / old.h) * h } : { x, y };
    this.#frame = rect.frame;
    this.#pressedAt &&= along(this.#pressedAt);
    const possible = clampToPicture(along(last), rect);
    const place = this.#viewport.isHeld
      ? possible
      : this.#viewport.nearestInSight(possible, wasPictureMoved);
    if (place.x !== this.#place?.x || place.y !== this.#place.y) {
      // The picture tells of its move, which leads here again.
      this.#viewport.followCursor(place);
      return;
    }
    const { x: tx, y: ty } = hostToViewPoint(place, rect, zoom.get());
    const { tx: lastX, ty: lastY } = this.spot.get();
    if (tx !== lastX || ty !== lastY) this.spot.set({ scale: 1, tx, ty });
  }

  #sendPlace({ x, y }: Point): void {
    this.#send({ kind: 'mouse_move', x: Math.round(x), y: Math.round(y) });
  }

  /** Presses where the pointer shows, which the remote machine may not have heard of yet. */
  #press(button: string): void {
    if (this.#place) this.#sendPlace(this.#place);
    this.#send({ kind: 'mouse_down', button });
  }

  #click(button: string): void {
    this.#press(button);
    this.#send({ kind: 'mouse_up', button });
  }

  #turnWheel(): void {
    const { delta, rest } = wheelDeltaFromDy(this.#wheelRest, this.#settings().scrollSensitivity);
    this.#wheelRest = rest;
    if (!delta || !this.#place) return;
    this.#sendPlace(this.#place);
    this.#send({ kind: 'mouse_wheel', delta });
  }
}
