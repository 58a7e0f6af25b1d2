// Tells screen readers which of several buttons is the chosen one.
export function chosen(selected: boolean) {
  return { 'aria-selected': selected };
}
