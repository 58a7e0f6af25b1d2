// The texts in a control whose `aria-label` would silence them. Android says them after the label.
export function described(...texts: readonly (string | undefined)[]) {
  return { 'aria-valuetext': texts.filter(Boolean).join(', ') || undefined };
}
