// What Android's screen reader finds.
import type { screen } from '@testing-library/react-native';

type Drawn = typeof screen.container;

/** All that it stops at below this view, each as it says it. */
export function stopsIn({ props, children }: Drawn): string[] {
  // React Native's own `Text` makes the one of the other; the preset's passes it on.
  const isHidden =
    props.importantForAccessibility === 'no-hide-descendants' || props['aria-hidden'];
  if (isHidden) return [];
  const isText = children.some((child) => typeof child === 'string');
  const below = children.flatMap((child) => (typeof child === 'string' ? child : stopsIn(child)));
  const isWhole = props.accessible === true || isText;
  const name = props.accessibilityLabel ?? (isWhole ? below.join(' ') : undefined);
  const said = [name, props.accessibilityValue?.text].filter(Boolean).join(', ');
  return [said, ...(isWhole ? [] : below)].filter(Boolean);
}
