// What covers a picture that is not live.
export function ConnectionOverlays() {
  return null;
}
