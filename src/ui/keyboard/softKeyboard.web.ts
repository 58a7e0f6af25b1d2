// A browser doesn't tell of its soft keyboard, but of the part of the page that stays visible.
import type { HostInstance } from 'react-native';

export type SoftKeyboard = { screenY: number; height: number };
export type Measurable = Pick<HostInstance, 'measureInWindow'>;

// What hides less than this is one of the browser's own bars.
const LEAST_HEIGHT = 120;

function keyboardUnder(viewport: VisualViewport): SoftKeyboard | null {
  const height = document.documentElement.clientHeight - viewport.height * viewport.scale;
  return height < LEAST_HEIGHT ? null : { screenY: viewport.offsetTop + viewport.height, height };
}

export function onSoftKeyboard(change: (keyboard: SoftKeyboard | null) => void): () => void {
  const viewport = window.visualViewport;
  if (!viewport) return () => undefined;
  let known: SoftKeyboard | null = null;
  const look = () => {
    const found = keyboardUnder(viewport);
    if (found?.screenY === known?.screenY && found?.height === known?.height) return;
    known = found;
    change(found);
  };
  viewport.addEventListener('resize', look);
  viewport.addEventListener('scroll', look);
  return () => {
    viewport.removeEventListener('resize', look);
    viewport.removeEventListener('scroll', look);
  };
}

export function focusedField(): Measurable | null {
  const field = document.activeElement;
  if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return null;
  return {
    measureInWindow: (tell) => {
      const { left, top, width, height } = field.getBoundingClientRect();
      tell(left, top, width, height);
    },
  };
}
