// The address that served the app.
export function servedFrom(): string | null {
  return window.location.origin;
}
