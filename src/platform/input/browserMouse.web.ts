// Reads the page's mouse over one element as a phone reads an attached one. Fingers are left alone.
import type { HardwareMouseEvent } from './hardwareEvents';

// By the bits in which a pointer event tells all buttons that are down.
const BUTTONS = [
  [1, 'Left'],
  [2, 'Right'],
  [4, 'Middle'],
] as const;

/** What browsers report for one notch: pixels, or lines where they count in lines. */
const PIXELS_PER_NOTCH = 100;
const LINES_PER_NOTCH = 3;

/** Tells every move, button and turn of the wheel; gives the way to stop. */
export function watchMouse(
  element: HTMLElement,
  tell: (event: HardwareMouseEvent) => void,
): () => void {
  let down = 0;
  let lastX = Number.NaN;
  let lastY = Number.NaN;

  const press = (buttons: number) => {
    const before = down;
    down = buttons;
    for (const [bit, button] of BUTTONS) {
      const pressed = (buttons & bit) !== 0;
      if (pressed !== ((before & bit) !== 0)) tell({ type: 'button', button, pressed });
    }
  };

  const follow = (event: PointerEvent) => {
    if (event.pointerType !== 'mouse') return;
    event.stopPropagation();
    // A release outside the element, or the window, still comes here.
    if (event.type === 'pointerdown') element.setPointerCapture(event.pointerId);
    const { left, top } = element.getBoundingClientRect();
    const [x, y] = [event.clientX - left, event.clientY - top];
    if (x !== lastX || y !== lastY) tell({ type: 'move', x, y });
    [lastX, lastY] = [x, y];
    press(event.type === 'pointercancel' ? 0 : event.buttons);
  };

  const turn = (event: WheelEvent) => {
    event.preventDefault();
    const perNotch =
      event.deltaMode === WheelEvent.DOM_DELTA_LINE ? LINES_PER_NOTCH : PIXELS_PER_NOTCH;
    if (event.deltaY !== 0) tell({ type: 'wheel', scroll: -event.deltaY / perNotch });
  };

  const listening = new AbortController();
  const { signal } = listening;
  for (const type of ['pointermove', 'pointerdown', 'pointerup', 'pointercancel'] as const) {
    element.addEventListener(type, follow, { signal });
  }
  element.addEventListener('wheel', turn, { signal, passive: false });
  element.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
  return () => {
    listening.abort();
    press(0);
  };
}
