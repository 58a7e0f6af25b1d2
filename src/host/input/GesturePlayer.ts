// Has the phone do what its viewers ask, one thing after the other: Android cancels a gesture when the
// next one comes. In the background timers may rest, so whatever happens meanwhile moves it on too.
import { Timer } from '#/common/Timer';
import type { ScreenSize } from '#/platform/input/RemoteControl';
import { clamp, type HostGesture, SCROLL_STEP_PX } from './HidGestureTranslator';
import { type AndroidAction, performAndroidAction, performGesture } from './performInput';

/** Android's own reckoning of them isn't told. */
const TAP_MS = 70;
const LONG_PRESS_MS = 1000;
/** Between a gesture's end and the next one's beginning. */
const GAP_MS = 30;
/** Several scrolls become one, which gets faster rather than longer than this. */
const JOINED_SCROLL_MAX_MS = 300;
/** What is left when somebody scrolls back at once; a shorter one could pass for a tap. */
const SCROLL_LEAST_PX = 60;
/** Longer than any one gesture takes. What was touched has moved on by then. */
const TOO_LATE_MS = 2000;
/** The bands at the screen's top and bottom, in which a swipe is for the system: its notifications, and
 * the way out of the app. They are as high on a phone on its side, so this is a share of its longer side. */
const SYSTEM_EDGE = 0.08;

type Scroll = Extract<HostGesture, { type: 'scroll' }>;
type Wish = HostGesture | { type: 'androidAction'; action: AndroidAction };
type Waiting = { wish: Wish; viewerId: string; askedAt: number };

interface Phone {
  /** Asked again when the wish's turn comes. */
  obeysInput(viewerId: string): boolean;
  screenSize(): ScreenSize | null;
}

export class GesturePlayer {
  readonly #phone: Phone;
  #waiting: Waiting[] = [];
  #busyUntil = 0;
  readonly #timer = new Timer();

  constructor(phone: Phone) {
    this.#phone = phone;
  }

  play(asked: Wish, viewerId: string): void {
    const wish = asked.type === 'scroll' ? offTheEdges(asked, this.#phone.screenSize()) : asked;
    const before = this.#waiting.findLast((one) => one.viewerId === viewerId);
    if (asked.type === 'scroll' && before?.wish.type === 'scroll') {
      const durationMs = Math.min(before.wish.durationMs + asked.durationMs, JOINED_SCROLL_MAX_MS);
      const joined = { ...asked, dy: before.wish.dy + asked.dy, durationMs };
      before.wish = offTheEdges(joined, this.#phone.screenSize());
      before.askedAt = performance.now();
    } else {
      this.#waiting.push({ wish, viewerId, askedAt: performance.now() });
    }
    this.heartbeat();
  }

  /** Does what is due. */
  heartbeat(): void {
    let handled = 0;
    for (const next of this.#waiting) {
      if (performance.now() < this.#busyUntil) break;
      handled += 1;
      this.#act(next);
    }
    // At one go: thousands of letters may have waited for a long gesture.
    this.#waiting.splice(0, handled);
    if (this.#waiting.length === 0) this.#timer.stop();
    else this.#timer.start(this.#busyUntil - performance.now(), () => this.heartbeat());
  }

  #act({ wish, viewerId, askedAt }: Waiting): void {
    const now = performance.now();
    const lasts = lastingMs(wish);
    // A letter is meant however late it comes.
    const isTooLate = lasts > 0 && now - askedAt > TOO_LATE_MS;
    if (isTooLate || isNothing(wish) || !this.#phone.obeysInput(viewerId)) return;
    if (wish.type === 'androidAction') performAndroidAction(wish.action);
    else performGesture(wish);
    if (lasts > 0) this.#busyUntil = now + lasts + GAP_MS;
  }

  stop(): void {
    this.#timer.stop();
    this.#waiting = [];
  }
}

const isNothing = (wish: Wish) => wish.type === 'scroll' && Math.abs(wish.dy) < SCROLL_LEAST_PX;

/** How long Android's one finger is busy with it. */
function lastingMs(wish: Wish): number {
  if (wish.type === 'tap') return TAP_MS;
  if (wish.type === 'longPress') return LONG_PRESS_MS;
  return 'durationMs' in wish ? wish.durationMs : 0;
}

/** Ends at an edge of the system's. It begins where the pointer is, for what lies elsewhere may not scroll,
 * and farther in only where there is no room for a single step. */
function offTheEdges(scroll: Scroll, screen: ScreenSize | null): Scroll {
  if (!screen) return scroll;
  const top = Math.ceil(Math.max(screen.width, screen.height) * SYSTEM_EDGE);
  const bottom = screen.height - top;
  const inside = (y: number) => clamp(y, top, bottom);
  const step = clamp(scroll.dy, -SCROLL_STEP_PX, SCROLL_STEP_PX);
  const start = inside(inside(scroll.y + step) - step);
  return { ...scroll, y: start, dy: inside(start + scroll.dy) - start };
}
