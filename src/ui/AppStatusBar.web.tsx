// A browser's own bars follow its own look.
export function AppStatusBar(_look: { onDark: boolean }) {
  return null;
}
