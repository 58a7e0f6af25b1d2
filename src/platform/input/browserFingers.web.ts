// Hears of the fingers on one element. A pressed mouse is a finger too, so that the app can be tried
// without a touch screen.
import type { Finger, TouchAreaProps } from './finger';

const MOUSE_ID = -1;

/** Gives the way to stop. */
export function watchFingers(
  element: HTMLElement,
  { onFingers, onTouchLost }: TouchAreaProps,
): () => void {
  const place = (id: number, { clientX, clientY }: Touch | PointerEvent): Finger => {
    const { left, top } = element.getBoundingClientRect();
    return { id, x: clientX - left, y: clientY - top };
  };

  // As on a phone, a touch belongs to the innermost that takes touches: an area like this, or a button.
  element.dataset.touchArea = '';
  const isMine = ({ target }: Event) =>
    target instanceof Element && target.closest('[data-touch-area], [role="button"]') === element;

  // Pointer events would tell of two fingers one after the other, as if they moved apart.
  const touch = (event: TouchEvent) => {
    if (!isMine(event)) return;
    // A finger that leaves the picture in full swing would cost the next button its first tap.
    if (event.type === 'touchmove') event.preventDefault();
    const fingers = Array.from(event.targetTouches, (each) => place(each.identifier, each));
    onFingers(fingers, event.timeStamp);
  };

  const mouse = (event: PointerEvent) => {
    if (event.pointerType !== 'mouse' || !isMine(event)) return;
    if (event.type === 'pointerdown') element.setPointerCapture(event.pointerId);
    if (!element.hasPointerCapture(event.pointerId)) return;
    onFingers(event.type === 'pointerup' ? [] : [place(MOUSE_ID, event)], event.timeStamp);
  };

  const listening = new AbortController();
  const { signal } = listening;
  for (const type of ['touchstart', 'touchmove', 'touchend'] as const) {
    element.addEventListener(type, touch, { signal, passive: type !== 'touchmove' });
  }
  for (const type of ['pointerdown', 'pointermove', 'pointerup'] as const) {
    element.addEventListener(type, mouse, { signal });
  }
  element.addEventListener('touchcancel', onTouchLost, { signal });
  element.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
  return () => listening.abort();
}
