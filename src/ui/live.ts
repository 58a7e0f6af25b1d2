// A text that is read out by itself when it appears or changes. Android goes by the live region alone,
// which React Native's `Text` takes under this name only, and a plain view would not exist there, or
// not hold its children, if it could collapse.
export function live(role: 'alert' | 'status') {
  return { role, accessibilityLiveRegion: 'polite', collapsable: false } as const;
}
