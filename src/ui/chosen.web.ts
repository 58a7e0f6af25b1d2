// Browsers know "selected" for tabs and options only; a chosen button counts as pressed.
export function chosen(selected: boolean) {
  return { 'aria-pressed': selected };
}
