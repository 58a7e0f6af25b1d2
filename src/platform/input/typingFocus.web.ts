const TAKES_TEXT = 'input, textarea, [contenteditable]';

/**
 * A browser takes the focus from a field, and closes the keyboard, whenever something else is touched.
 * Until the given function is called, only another field gets it.
 */
export function holdTypingFocus(): () => void {
  const hold = (event: MouseEvent) => {
    if (event.target instanceof Element && !event.target.closest(TAKES_TEXT))
      event.preventDefault();
  };
  document.addEventListener('mousedown', hold, { capture: true });
  return () => document.removeEventListener('mousedown', hold, { capture: true });
}
