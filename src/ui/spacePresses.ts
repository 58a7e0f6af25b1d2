/** What a check box needs so that the space bar ticks it: nothing on Android. */
export function spacePresses(_press: () => void) {
  return {};
}
