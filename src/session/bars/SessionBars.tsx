// The bars over the picture.
export function SessionBars() {
  return null;
}
