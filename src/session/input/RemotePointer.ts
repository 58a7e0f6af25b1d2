// The remote machine's pointer, as the viewer's fingers or a real mouse drive it. Fingers work like a
// trackpad: they move the pointer by their own travel, and taps click where the pointer is. A real
// mouse points at the picture itself.
import { Timer } from '#/common/Timer';
import type { HardwareMouseEvent } from '#/platform/input/hardwareEvents';
import type { AppSettings } from '#/settings/settingsRecord';
import type { HidInput } from '#/webrtc/channels/hidMessages';
import type { Point } from '../geometry/pictureRect';
import { clampToFrame, viewPointToHost, viewTravelToHost } from '../geometry/pointMapping';
import type { Viewport } from '../geometry/Viewport';
import { isZoomed, pinchDeadband, snapPinchScale, zoomAround } from '../geometry/zoom';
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
};

export class RemotePointer implements TouchGestureListener {
  readonly #viewport: Viewport;
  readonly #send: (input: HidInput) => void;
  readonly #vibrate: () => void;
  readonly #settings: () => PointerSettings;

  /** In remote pixels, with their fractions; null until the remote screen has a size. */
  #place: Point | null = null;
  #travel: Point = { x: 0, y: 0 };
  readonly #moves = new Pacer(MOVE_SPACING_MS, () => this.#moveByTravel());

  #hold = INITIAL_DRAG_HOLD_STATE;
  readonly #holdTimer = new Timer();
  /** The button is down for the whole of a drag. */
  #dragButtonHeld = false;
  readonly #mouseButtons = new Set<string>();

  #pinchScale = 1;
  #pinchEngaged = false;
  #panning = false;
  #wheelRest = 0;
  readonly #turns = new Pacer(WHEEL_THROTTLE_MS, () => this.#turnWheel());

  constructor({ viewport, send, vibrate, settings }: Surroundings) {
    this.#viewport = viewport;
    this.#send = send;
    this.#vibrate = vibrate;
    this.#settings = settings;
  }

  onTouchDown(ts: number): void {
    this.#stepHold({ type: 'touchDown', ts });
  }

  onTouchUp(): void {
    this.#moves.finish();
    this.#endDrag();
    this.#stepHold({ type: 'touchUp' });
  }

  onTap(ts: number): void {
    if (this.#stepHold({ type: 'tapEnd', ts }) === 'skipClick' || !this.#whereItIs()) return;
    this.#vibrate();
    this.#click('Left');
  }

  onLongPress(): boolean {
    if (!longPressAllowed(this.#hold)) return false;
    if (this.#whereItIs()) this.#click('Right');
    return true;
  }

  onDragStart(): void {
    this.#stepHold({ type: 'panActivated' });
    if (this.#settings().dragMode !== 'drag' || !this.#whereItIs()) return;
    this.#press('Left');
    this.#dragButtonHeld = true;
  }

  onDrag({ x, y }: Point): void {
    this.#travel = { x: this.#travel.x + x, y: this.#travel.y + y };
    this.#moves.ask();
  }

  onTwoFingersStart(): void {
    this.#pinchScale = 1;
    this.#pinchEngaged = false;
    this.#panning = isZoomed(this.#viewport.zoom.get());
    this.#wheelRest = 0;
  }

  onTwoFingersMove({ travel, scale, focus }: TwoFingerMove): void {
    const zoom = this.#viewport.zoom.get();
    const growth = scale / this.#pinchScale;
    this.#pinchScale = scale;
    this.#pinchEngaged ||= pinchDeadband(scale) === 'engage';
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
    if (this.#pinchEngaged && snapPinchScale(scale) !== scale) this.#viewport.resetZoom();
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

  #stepHold(event: DragHoldEvent): DragHoldAction {
    const isTap = event.type === 'tapEnd' || event.type === 'touchDown';
    if (isTap && this.#settings().dragMode === 'drag') {
      this.#hold = INITIAL_DRAG_HOLD_STATE;
      return 'none';
    }
    const { state, action } = dragHoldStep(this.#hold, event);
    this.#hold = state;
    if (action === 'armTimer') {
      this.#holdTimer.start(DRAG_HOLD_DELAY_MS, () => this.#stepHold({ type: 'holdElapsed' }));
    } else if (action === 'cancelTimer') {
      this.#holdTimer.stop();
    } else if (action === 'mouseDown' && this.#whereItIs()) {
      this.#press('Left');
      this.#vibrate();
    } else if (action === 'mouseUp') {
      this.#send({ kind: 'mouse_up', button: 'Left' });
    }
    return action;
  }

  #endDrag(): void {
    if (this.#dragButtonHeld) this.#send({ kind: 'mouse_up', button: 'Left' });
    this.#dragButtonHeld = false;
  }

  #moveByTravel(): void {
    const { rect, zoom } = this.#viewport;
    const place = this.#whereItIs();
    const factor = this.#settings().cursorSensitivity || 1;
    const travel = rect && viewTravelToHost(this.#travel, rect, zoom.get());
    this.#travel = { x: 0, y: 0 };
    if (!place || !travel) return;
    const wish = { x: place.x + travel.x * factor, y: place.y + travel.y * factor };
    this.#moveTo(clampToFrame(wish, rect));
  }

  #moveTo(place: Point): void {
    this.#place = place;
    this.#sendPlace(place);
    this.#viewport.followCursor(place);
  }

  /** The pointer starts in the middle of the remote screen, and stays on one that becomes smaller. */
  #whereItIs(): Point | null {
    const frame = this.#viewport.frame.get();
    if (!frame) return null;
    const middle = { x: Math.round(frame.w / 2), y: Math.round(frame.h / 2) };
    this.#place = clampToFrame(this.#place ?? middle, { frame });
    return this.#place;
  }

  #sendPlace({ x, y }: Point): void {
    this.#send({ kind: 'mouse_move', x: Math.round(x), y: Math.round(y) });
  }

  /** Presses where the pointer shows, which the remote machine may not have heard of yet. */
  #press(button: string): void {
    const place = this.#whereItIs();
    if (place) this.#sendPlace(place);
    this.#send({ kind: 'mouse_down', button });
  }

  #click(button: string): void {
    this.#press(button);
    this.#send({ kind: 'mouse_up', button });
  }

  #turnWheel(): void {
    const { delta, rest } = wheelDeltaFromDy(this.#wheelRest, this.#settings().scrollSensitivity);
    this.#wheelRest = rest;
    if (delta) this.#send({ kind: 'mouse_wheel', delta });
  }
}
