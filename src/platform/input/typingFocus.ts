/** A phone's keyboard stays with its field whatever else is touched. */
export function holdTypingFocus(): () => void {
  return () => undefined;
}
