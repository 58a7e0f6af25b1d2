// The address that served the app: none on a device, where the app is installed.
export function servedFrom(): string | null {
  return null;
}
