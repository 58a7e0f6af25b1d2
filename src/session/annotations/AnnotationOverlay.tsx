// What the viewer and others draw over the remote picture.
export function AnnotationOverlay() {
  return null;
}
